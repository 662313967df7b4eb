/*
 * Runs the row tables against a widget. JSON text walks the rows and looks up each key, while
 * binary JSON walks the members of the file and looks for rows that match; both end in apply(),
 * which decides by the format's default. Flat buffers and design XML use just the texture rows.
 */
#include "engine/editor/studio/widget-readers/Property.h"

namespace studio {

using engine::ui::Widget;

namespace {

void apply(Widget* widget, const JsonOptions& options, const Property& row, const JsonCursor& value,
           const Default& otherwise) {
  // A row that is NEVER for the format ends here, which lets two rows share a key and serve
  // different formats.
  if (otherwise.when == Default::NEVER || (otherwise.when == Default::IF_PRESENT && !value.exists())) return;
  // Texture rows leave `set` null, so they must be told apart before it is called.
  if (row.texture.load)
    row.texture.load(widget, options.picture(value));
  else
    row.set(widget, options, value, otherwise);
}

}  // namespace

void applyInRowOrder(Widget* widget, const JsonOptions& options, Properties rows) {
  const bool isOld = options.format == JsonOptions::OLD_JSON;
  for (const Property& row : rows) {
    if (row.condition && !options[row.condition].asBool()) continue;
    const char* key = isOld && row.texture.oldKey ? row.texture.oldKey : row.key;
    apply(widget, options, row, options[key], isOld ? row.inOldJson : row.inJson);
  }
}

void applyInFileOrder(Widget* widget, const JsonOptions& options, std::initializer_list<Properties> tables) {
  for (JsonCursor member : options.cursor) {
    const std::string_view key = member.name();
    // The search goes on after a match, since several rows may have the key. The condition of a
    // row is not looked at here.
    for (Properties rows : tables)
      for (const Property& row : rows)
        if (key == row.key) apply(widget, options, row, member, row.inBinary);
  }
}

void loadTextures(Widget* widget, const void* table, Properties rows) {
  for (const Property& row : rows) {
    if (!row.texture.load) continue;
    const csb::ResourceData& resource = csb::orEmpty(row.texture.field(table));
    row.texture.load(widget, {csb::text(resource.path()), Widget::TextureResType(resource.resourceType())});
  }
}

// The result has one entry for each texture row, in row order, and callers pick by index, so
// moving rows changes what they get.
std::vector<flatbuffers::Offset<csb::ResourceData>> createTextures(const DesignElement& element, csb::Builder& builder,
                                                                   Properties rows, ResourceUse use) {
  std::vector<flatbuffers::Offset<csb::ResourceData>> resources;
  for (const Property& row : rows)
    if (row.texture.load)
      resources.push_back(
          FlatBuffersSerializer::getInstance()->createResourceData(element.child(row.texture.element), builder, use));
  return resources;
}

}  // namespace studio
