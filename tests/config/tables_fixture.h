#pragma once

#include "base/wide_string.h"
#include "config/framework/manager.h"
#include "pfs/env.h"
#include "tests/support/files.h"

#include <gtest/gtest.h>

/// A package with an XML and a binary folder of tables, empty at first.
class TablesTest : public testing::Test {
protected:
    enum class Form { Xml, Binary };

    TablesTest()
    {
        EXPECT_TRUE(PFS::CEnv::Mount(L"/config", m_folder.path().wstring(), PFS::FST_NATIVE, PFS::MT_NO_META));
        start(Form::Binary);
    }

    ~TablesTest() override
    {
        XMLCONFIG::Uninitialize();
        PFS::CEnv::Reset();
    }

    void start(Form preferred, const std::wstring& cacheFolder = L"")
    {
        XMLCONFIG::Uninitialize();
        XMLCONFIG::Initialize(L"/config/xml", cacheFolder, L"/config/bin", preferred == Form::Binary);
        XMLCONFIG::InitialAsync();
    }

    /// `table` is "module.Record".
    std::filesystem::path fileOf(const std::string& table, Form form) const
    {
        const std::string ending = form == Form::Xml ? "xml" : "bin";
        return m_folder / ending / base::lowerAscii("kestal.gsp." + table + "." + ending);
    }

    void writeRows(const std::string& table, const std::string& rows, const std::string& rootAttributes = "")
    {
        test::writeFile(fileOf(table, Form::Xml), "<data " + rootAttributes + ">" + rows + "</data>");
    }

    /// Makes the binary files with the converter, which shares no code with the client.
    test::ToolResult convert()
    {
        const auto converter = test::sourceFolder() / "schema/convert_tables.py";
        return test::runTool("python3 -B " + test::shellWord(converter) + " xml bin", m_folder.path());
    }

    test::TemporaryFolder m_folder;
};
