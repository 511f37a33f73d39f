/*
 * Turns the parsed content of a map into things to draw: ground tiles, pictures, effects, plants,
 * distortions and backdrops. Items are created through make, which hands them to the map, and are
 * then listed in the regions where they lie, along with the pictures or effects they need.
 * forEachObject walks the placed objects of a section, and forEachObjectFile builds on it for
 * sections whose objects have files of their own. LoadElementPicMap has to run before LoadElements
 * and LoadBackGround, which find their images in m_elementImgs.
 */
#include "engine/world/map/map_builder.h"

#include "engine/base/bounded.h"
#include "engine/core/engine_base.h"
#include "engine/effect/effect_manager.h"
#include "engine/world/map/map_picture.h"
#include "engine/world/map/plants.h"
#include "engine/world/map/waving.h"

namespace Lorivane {
namespace {

using SubMap::ObjInfo;
using SubMap::PGround;

/// Far beyond any map, and small enough for sums of a few.
CPOINT bounded(FPOINT point)
{
    // Up to 2^24 a float holds every whole number exactly, and an int still has room to add
    // several such values.
    constexpr float kFarthest = 1 << 24;
    return {toInt(NormalizeParam(-kFarthest, point.x, kFarthest)),
            toInt(NormalizeParam(-kFarthest, point.y, kFarthest))};
}

CRECT bounded(const CRECT& rect)
{
    const CPOINT from = bounded(CPOINT(rect.left, rect.top)), to = bounded(CPOINT(rect.right, rect.bottom));
    return {from.x, from.y, to.x, to.y};
}

FPOINT centreOf(const FRECT& rect)
{
    return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
}

QZBase footLineOf(const BasePoints& points)
{
    return {bounded(points[0]), bounded(points[2])};
}

SortBaseRectType standingOn(const QZBase& line, FPOINT origin, FPOINT scale, const CRECT& box)
{
    // The foot line is relative to the origin and unscaled. With an origin at y 100, a scale of 2
    // and ends at 10 and 20, the ends land at 120 and 140, and the record gets their mean, 130.
    const FPOINT left = origin + scale * line.basePoint1, right = origin + scale * line.basePoint2;
    return footLineRecord(bounded(left), bounded(right), box, toInt((left.y + right.y) / 2));
}

bool shearsByZero(const PLANTPICINFO& plant)
{
    return plant.mode == PLANTPICINFO::Shear && (plant.shearAxis == 0 ? plant.height : plant.width) == 0;
}

/// Ground lies still: effects and plants under the water are never loaded.
bool mayMoveIn(int layer)
{
    return layer >= FirstLayerAboveWater;
}

} // namespace

template <class Item, class... Arguments>
Item& MapBuilder::make(int layer, Arguments&&... arguments)
{
    // Items live on the heap, so the raw pointers in the regions stay valid while the list grows.
    auto& item = m_map.items.emplace_back(std::make_unique<Item>(std::forward<Arguments>(arguments)...));
    item->layer = layer;
    return static_cast<Item&>(*item);
}

void MapBuilder::forEachObject(PMap::Section section, auto visit)
{
    const SubMap::MapObjs& objects = m_file.objects[section];
    for (int layer = 0; layer < SubMap::MapObjs::kLayerCount; ++layer) {
        // A copy, so that bounding leaves the file's data alone. Layer 0 of a section becomes
        // layer 7 of the map.
        for (ObjInfo object : objects.layers[layer]) {
            object.rect = bounded(object.rect);
            object.basePoint = bounded(object.basePoint);
            if (const auto name = objects.names.find(object.fileId); !object.deleted && name != objects.names.end())
                visit(object, FirstObjectLayer + layer, name->second);
        }
    }
}

template <class File>
void MapBuilder::forEachObjectFile(PMap::Section section, auto visit)
{
    // Each file is loaded once, however many objects use it, and objects whose file fails are
    // skipped. The files are gone when this returns, so visit must not keep a reference to one.
    std::map<uint32_t, File> files;
    for (const auto& [id, path] : m_file.objects[section].names) {
        if (!m_engine.GetFileIOManager()->LoadPObject(path, files[id])) {
            reportBadMapFile(path);
            files.erase(id);
        }
    }
    forEachObject(section, [&](const ObjInfo& object, int layer, const std::wstring&) {
        if (const auto file = files.find(object.fileId); file != files.end())
            visit(object, layer, file->second);
    });
}

MapPicture& MapBuilder::picture(const std::wstring& path)
{
    return **m_map.pictures.insert(m_registry.get(path)).first;
}

PicEle& MapBuilder::addPicture(int layer, MapPicture& picture, const FRECT& rect, const PicEle::Corners& colors)
{
    PicEle& element = make<PicEle>(layer, &m_engine, picture, rect, colors);
    // A picture is listed in one region only, that of its centre, even where it reaches into
    // others. listWhereverItLies is for items that must be found from every region they touch.
    RegionMap::RegionInfo& region = m_map.regionAt(bounded(centreOf(rect)));
    region.items.push_back(&element);
    (layer < FirstLayerAboveWater ? region.groundPictures : region.otherResources).push_back(&picture);
    return element;
}

void MapBuilder::listWhereverItLies(MapItem& item, const CRECT& rect)
{
    // The same pointer lands in several regions, so whoever goes through more than one can meet
    // the item repeatedly.
    m_map.forEachRegion(m_map.regionsUnder(rect), [&](auto& region) { region.items.push_back(&item); });
}

void MapBuilder::LoadGround(const SubMap::PPathMap& tileSets)
{
    const PGround& ground = m_file.ground;
    // Layers are numbered as the groups come, and small tiles take one for each of their grids.
    // The total must not exceed FirstObjectLayer, or tiles would share layers with objects.
    int layer = 0;
    for (const PGround::Group group : ground.groupsFromBelow()) {
        if (group == PGround::SmallTiles)
            for (const auto& tiles : ground.smallTiles)
                loadTiles(tiles, layer++, TILE_SMALL, tileSets);
        else if (group == PGround::BigTiles)
            loadTiles(ground.bigTiles, layer++, TILE_BIG, tileSets);
        else
            loadTiles(ground.middleTiles[group - PGround::MiddleTiles0], layer++, TILE_MIDDLE, tileSets);
    }
}

void MapBuilder::loadTiles(const CellGrid<uint16_t>& tiles, int layer, TILE_SIZE_TYPE size,
                           const SubMap::PPathMap& tileSets)
{
    constexpr CPOINT kSides[] = {
        PGround::kSmallTile, {PGround::kMiddleTile, PGround::kMiddleTile}, {PGround::kBigTile, PGround::kBigTile}};

    std::map<uint16_t, MapPicture*> pictures;
    const CellGrid<uint32_t>& corners = m_file.ground.cornerColors;
    for (int y = 0; y < tiles.rows; ++y) {
        for (int x = 0; x < tiles.columns; ++x) {
            const uint16_t tile = tiles.at(x, y);
            // A null is remembered as well, so a tile number without a path is looked up only once
            // per grid.
            const auto [known, isNew] = pictures.try_emplace(tile);
            if (isNew) {
                const std::wstring path =
                    size == TILE_SMALL ? tileSets.GetTileFileName(tile) : tileSets.GetTileFileName(size, tile & 0xFF);
                known->second = path.empty() ? nullptr : &picture(path);
            }
            if (!known->second)
                continue;

            PicEle::Corners colors;
            // Colors belong to the corners between tiles, so this grid needs one more column and
            // row than the tiles. They go top left, bottom left, bottom right, top right: tile (2,
            // 3) takes (2, 3), (2, 4), (3, 4) and (3, 3).
            if (size == TILE_SMALL)
                colors = {corners.at(x, y), corners.at(x, y + 1), corners.at(x + 1, y + 1), corners.at(x + 1, y)};
            const FPOINT side = kSides[size];
            addPicture(layer, *known->second, FRECT(0, 0, side.x, side.y) + side * CPOINT(x, y), colors).drawOrder =
                tile;
        }
    }
}

const LoadedImg* MapBuilder::LoadImg(const std::wstring& path)
{
    // Failures stay in the table as images without blocks, so a bad file is tried and reported
    // just once.
    const auto [entry, isNew] = m_map.imgs.try_emplace(path);
    LoadedImg& img = entry->second;
    // Sizes of zero are refused because LoadElements divides by them.
    if (PImg file; isNew && m_engine.GetFileIOManager()->LoadPObject(path, file) && file.width > 0 && file.height > 0) {
        img = {{file.width, file.height}, footLineOf(file.basePoints), {file.blockColumns, file.blockRows}, {}};
        for (const CRECT& block : file.blocks)
            img.blocks.push_back({&picture(PImg::blockPath(path, img.blocks.size())), bounded(block)});
    }
    if (isNew && img.blocks.empty())
        reportBadMapFile(path);
    return img.blocks.empty() ? nullptr : &img;
}

void MapBuilder::LoadElementPicMap()
{
    for (const auto& [id, name] : m_file.objects[PMap::Pictures].names)
        m_elementImgs[id] = LoadImg(name + L".img");
}

const LoadedImg* MapBuilder::elementImg(uint32_t fileId) const
{
    const auto found = m_elementImgs.find(fileId);
    return found == m_elementImgs.end() ? nullptr : found->second;
}

void MapBuilder::LoadElements()
{
    forEachObject(PMap::Pictures, [&](const ObjInfo& object, int layer, const std::wstring&) {
        const LoadedImg* img = elementImg(object.fileId);
        if (!img)
            return;
        const FRECT whole = object.rect;
        // The image is stretched to fill the object's rectangle. One of 200 by 100 in a rectangle
        // of 100 by 100 gets the scale (0.5, 1), so a block from 100 to 200 across ends up 50 to
        // 100 from the corner.
        const FPOINT corner(whole.left, whole.top), scale(whole.Width() / img->size.x, whole.Height() / img->size.y);
        // All blocks get the record of the whole object, so that they sort as one.
        const SortBaseRectType record = standingOn(img->footLine, corner, scale, object.rect);
        for (const auto& [picture, block] : img->blocks) {
            const FRECT scaled(block.left * scale.x, block.top * scale.y, block.right * scale.x,
                               block.bottom * scale.y);
            addPicture(layer, *picture, scaled + corner, {object.color, object.color, object.color, object.color})
                .sortRecord = record;
        }
    });
}

void MapBuilder::LoadEffects()
{
    forEachObject(PMap::Effects, [&](const ObjInfo& object, int layer, const std::wstring& name) {
        std::unique_ptr<Effect> effect = m_engine.GetEffectManager()->CreateEffect(name, true);
        if (!effect)
            return reportBadMapFile(name);
        effect->SetDirection(QZDIR_TOP);
        effect->SetLocation(object.basePoint);
        effect->SetScaleType(QZEST_ALLSCALE);
        effect->SetScale(object.scale);
        effect->SetRotationRadian(object.rotation);
        effect->SetVertexColor(object.color);

        MapEffect& item = make<MapEffect>(layer, std::move(effect));
        // The region comes from the rectangle's centre, although the effect itself stands at the
        // base point. In map layers 7 and 8 it is listed as an item but not as a resource.
        RegionMap::RegionInfo& region = m_map.regionAt(object.rect.Center());
        region.items.push_back(&item);
        if (mayMoveIn(layer))
            region.otherResources.push_back(&item);
    });

    // Every region under a trigger gets the whole rectangle, not just its share, so the region of
    // a point is enough to find the triggers there.
    for (const auto& [group, triggers] : m_file.triggers)
        for (const auto& [id, rect] : triggers.rects)
            m_map.forEachRegion(m_map.regionsUnder(rect), [&](auto& region) {
                region.triggerAreas.push_back({group, rect});
            });
}

void MapBuilder::LoadWaterArea()
{
    for (const auto& [areaId, area] : m_file.waterAreas) {
        for (const auto& [id, rect] : area.rects) {
            const RegionMap::WaterArea water{area.depth, area.border, bounded(rect)};
            m_map.forEachRegion(m_map.regionsUnder(rect), [&](auto& region) { region.waterAreas.push_back(water); });
        }
    }
}

void MapBuilder::LoadLinkedObjs()
{
    forEachObjectFile<PLinkedObject>(PMap::Plants, [&](const ObjInfo& object, int layer, const PLinkedObject& file) {
        std::vector<LkoTreeNode> nodes;
        const auto addNode = [&](const PLANTPICINFO& plant, CPOINT pivot) {
            const LoadedImg* img = LoadImg(plant.picture);
            if (img)
                nodes.emplace_back(plant, pivot, img->blocks);
            return img != nullptr;
        };
        // The main plant becomes the first node, at the object's base point. Without its picture,
        // or with any plant that shears by zero, the whole object is dropped. The test for an
        // empty list must come first, since the last one indexes it.
        if (file.plants.empty() || std::ranges::any_of(file.plants, shearsByZero) ||
            !addNode(file.plants[file.mainPlant], object.basePoint))
            return;
        // The other plants follow at their own pivots. One whose picture fails is left out without
        // harm to the rest.
        for (const PLANTPICINFO& plant : file.plants)
            if (&plant != &file.plants[file.mainPlant])
                addNode(plant, plant.pivot);

        LkoTree& tree = make<LkoTree>(layer, &m_engine, std::move(nodes), object.color);
        tree.sortRecord = standingOn(footLineOf(file.basePoints), object.basePoint, {1, 1}, object.rect);
        listWhereverItLies(tree, object.rect);
        // The tree is listed wherever its rectangle lies, but each picture only where the centre
        // of its block is drawn. The nodes were moved into the tree, so they are read back from
        // there.
        for (const LkoTreeNode& node : tree.nodes())
            for (const auto& [picture, block] : node.blocks)
                if (mayMoveIn(layer))
                    m_map.regionAt(bounded(node.drawn.transform(centreOf(block)))).plantPictures.push_back(picture);
    });
}

void MapBuilder::LoadDistortObjs()
{
    forEachObjectFile<PDistortionObject>(
        PMap::Distortions, [&](const ObjInfo& object, int layer, const PDistortionObject& file) {
            const LoadedImg* day = LoadImg(file.mesh.picture);
            const LoadedImg* night = file.hasSecondPicture ? LoadImg(file.mesh.secondPicture) : nullptr;
            // Both pictures share one mesh and one foot line, the day's, so a night picture that
            // is missing or of another size rules out the object.
            if (!day || (file.hasSecondPicture && (!night || night->size != day->size)))
                return;

            Distort& distort = make<Distort>(layer, &m_engine, file.mesh, day->footLine);
            distort.color = object.color;
            distort.blocks = day->blocks;
            if (night)
                distort.nightBlocks = night->blocks;
            distort.setPos(object.rect);
            listWhereverItLies(distort, object.rect);
            // Blocks are relative to the image, hence the shift by the object's corner. Without a
            // second picture the night list is empty and adds nothing.
            for (const auto* blocks : {&distort.blocks, &distort.nightBlocks})
                for (const auto& [picture, block] : *blocks)
                    m_map.regionAt(block.Center() + CPOINT(object.rect.left, object.rect.top))
                        .otherResources.push_back(picture);
        });
}

void MapBuilder::LoadBackGround()
{
    for (const SubMap::_PBackGoundInfo& info : m_file.backgrounds) {
        CellGrid<const LoadedImg*> cells(info.pictures.columns, info.pictures.rows);
        std::ranges::transform(info.pictures.cells, cells.cells.begin(),
                               [&](uint32_t id) { return id ? elementImg(id) : nullptr; });
        // Cells are null for id 0 and for images that failed to load. The first real one serves as
        // the sample for the whole backdrop; if there is none, no backdrop is made.
        const auto first = std::ranges::find_if(cells.cells, std::identity());
        if (info.removed || first == cells.cells.end())
            continue;
        const LoadedImg& sample = **first;
        // LoadImg never returns an image without blocks, so there is a front.
        const CRECT& block = sample.blocks.front().rect;
        if (std::min({block.Width(), block.Height(), sample.blockCounts.x, sample.blockCounts.y}) > 0)
            m_map.backdrops.emplace_back(info, std::move(cells), sample, CPOINT(m_file.width, m_file.height));
    }
}

} // namespace Lorivane
