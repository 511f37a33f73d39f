-- Hears from the host's voice services, and only notes what they say.
VoiceCenter = {}

local reports = {
    "onStartRecord", "onStopRecord", "onDownloadAudio", "onUploadAudio", "onConvertAudio", "onFinishPlay", "onRecognize",
}
for _, report in ipairs(reports) do
    VoiceCenter[report] = function(...)
        Log.info("%s: %s", report, table.concat({ ... }, ", "))
    end
end

function VoiceCenter.IsRecording()
    return false
end

return VoiceCenter
