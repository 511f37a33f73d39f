#pragma once

#include "gui/richtext/document.h"
#include "gui/richtext/images.h"
#include "gui/richtext/links.h"
#include "gui/richtext/voice_button.h"
#include "gui/window/extended.h"

namespace gui {

class FalagardRichEditbox;

/// Shows and edits rich text. To fill it: Clear, any number of Append…, then Refresh.
///
/// The components belong to the box. A pointer to one is good until the box is cleared, edited or drops its line.
/// Its look has the named area "TextArea", the section "Carat" and a vertical scroll bar.
class RichEditbox : public Extended<CEGUI::Window> {
public:
    static const String WidgetTypeName;
    static const String EventNamespace;
    static constexpr char EventReadOnlyModeChanged[] = "ReadOnlyChanged";
    static constexpr char EventWordWrapModeChanged[] = "WordWrapModeChanged";
    static constexpr char EventMaximumTextLengthChanged[] = "MaximumTextLengthChanged";
    static constexpr char EventCaratMoved[] = "CaratMoved";
    static constexpr char EventTextSelectionChanged[] = "TextSelectionChanged";
    static constexpr char EventEditboxFull[] = "EditboxFullEvent";
    static constexpr char EventVertScrollbarModeChanged[] = "VertScrollbarModeChanged";
    static constexpr char EventTextAccepted[] = "TextAccepted";
    static constexpr char EventUpKeyDown[] = "UpKeyDown";
    static constexpr char EventDownKeyDown[] = "DownKeyDown";

    RichEditbox(const String& type, const String& name);

    // Settings

    bool isReadOnly() const { return m_isReadOnly; }
    void setReadOnly(bool on);
    bool isWordWrapped() const { return m_wrapsWords; }
    void setWordWrapping(bool on);
    /// It limits typing and the insertion of links and emotions, but not of plain text.
    unsigned getMaxTextLength() const { return m_maxTextLength; }
    void setMaxTextLength(unsigned length);
    bool isBackGroundEnable() const { return m_hasBackground; }
    void SetBackGroundEnable(bool on) { restyle(m_hasBackground, on); }
    /// Multiplies the colours of plain text.
    uint32_t GetModColor() const { return m_textColour; }
    void SetModColor(uint32_t argb) { restyle(m_textColour, argb); }
    /// Centres the content *vertically*: scripts know these two under each other's name.
    void SetHoriAutoCenter(bool on) { restyle(m_centresVertically, on); }
    /// Centres the content *horizontally*.
    void SetVertAutoCenter(bool on) { restyle(m_centresHorizontally, on); }
    /// For lists of options: every line lies on a bar, and a tap anywhere on it goes to its link text.
    bool isClickSelectLine() const { return m_selectsLines; }
    void EnableClickSelectLine(bool on) { restyle(m_selectsLines, on); }
    // These two hold for what is appended from now on.
    float GetLineSpace() const { return m_lineSpace; }
    void SetLineSpace(float pixels) { m_lineSpace = pixels; }
    const Vector2f& GetEmotionScale() const { return m_emotionScale; }
    void SetEmotionScale(const Vector2f& scale) { m_emotionScale = scale; }
    /// Whether the box shows its top instead of its end after a font has changed its size.
    bool getTopAfterLoadFont() const { return m_topAfterLoadFont; }
    void setTopAfterLoadFont(bool on) { m_topAfterLoadFont = on; }
    /// Only kept: the selection is drawn with the system's text brush.
    const CEGUI::Image* getSelectionBrushImage() const { return m_selectionBrush; }
    void setSelectionBrushImage(const CEGUI::Image* image) { restyle(m_selectionBrush, image); }

    /// When Return accepts the text.
    enum EnterMode { AcceptAlways = 0, AcceptNever = 1, AcceptUnlessWrapping = 2 };
    int d_enterMode = AcceptAlways;
    float d_bottomMargin = 0;
    /// Moves text and links down, but not pictures.
    float d_textOffsetY = 0;
    /// Leaves a press that is on no link unhandled.
    bool d_pressPassThrough = false;
    /// Older lines are dropped.
    unsigned d_maxLineCount = 99999;

    // Filling

    /// Does nothing while the box is locked.
    void Clear();
    /// False, with nothing appended, when the mark-up is not well-formed. An element with a bad number, font or
    /// imageset ends the reading. With `masksWords` the texts go through the game's word filter.
    bool AppendParseText(const String& markup, bool masksWords = false);
    RichEditboxTextComponent* AppendText(const String& text, const ColourRect& colours = Colour(1, 1, 1),
                                         bool hasBorder = false, const Colour& borderColour = Colour(0, 0, 0));
    RichEditboxLinkTextComponent* AppendLinkText(const String& text, const ColourRect& colours);
    RichEditboxNameLinkComponent* AppendNameLink(int64_t roleId, const String& name);
    /// Null for the id -1.
    RichEditboxEmotionComponent* AppendEmotion(int id);
    /// A picture that doesn't exist takes no room.
    RichEditboxImageComponent* AppendImage(const String& imageset, const String& image);
    RichEditboxButtonImageComponent* AppendButtonImage(const String& imageset, const String& image);
    // These two answer null without a picture.
    RichEditboxImageComponent* AppendImage(const CEGUI::Image* image, int userId = 0, int number = 0);
    RichEditboxButtonImageComponent* AppendButtonImage(const CEGUI::Image* image, int userId = 0, int index = 0);
    RichEditboxBreakLineComponent* AppendBreak() { return append<RichEditboxBreakLineComponent>(); }
    /// The button, followed by its length as a text.
    RichEditboxVoiceButtonComponent* AppendVoiceButton(const String& url, int seconds, int channel, int64_t sendId);
    void AddRefreshComponent(ComponentPtr component);

    template <class Component, class... Arguments>
    Component* append(const Arguments&... arguments)
    {
        const auto component = std::make_shared<Component>(arguments...);
        AddRefreshComponent(component);
        return component.get();
    }

    /// Shows what was appended, and scrolls to the end.
    void Refresh();
    /// What is appended to a locked box waits until it is unlocked. Only a read-only box can be locked.
    void SetLockState(bool locked);
    bool isLocked() const { return m_isLocked; }
    /// Makes all lines anew, after components that are shown were changed.
    void formatText();

    // What it shows, without what waits for Refresh

    const RichDocument& document() const { return m_document; }
    Sizef GetExtendSize() const { return m_document.extent(); }
    /// Zero past the end.
    Sizef GetLineSize(size_t line) const;
    size_t GetCharCount() const;
    String GenerateParseText(bool wrappedInRoot = false) const;
    /// Without links and emotions.
    String GetPureText() const;
    /// With the texts of links and the codes of emotions.
    String GenerateAllPureText() const { return m_document.pureText(0, m_document.length()); }
    String GenerateAreaPureText(const CaratPos& start, const CaratPos& end) const;
    /// Go-to, tips, name and family links.
    int GetTipsLinkCount() const;
    /// How many tips links have that text, digits and square brackets aside.
    int GetTipsNameIndex(const String& name) const;
    int GetEmotionNum() const;
    void GetAllEmotionID(std::vector<int>& ids) const;
    bool isOnlySpace() const;
    /// The first link text or go-to link; null when there is none.
    RichEditboxComponent* GetFirstLinkTextCpn() const;
    RichEditboxGoToComponent* GetFirstGotoLinkCpn() const;
    /// Follows every go-to link.
    void OnFirstGotoLinkClick();
    bool HasComponentInFormated(const RichEditboxComponent* component) const;
    /// Also when it is still waiting.
    bool HasComponent(const RichEditboxComponent* component) const;

    // Editing. An insertion replaces the selection, and answers null when it was refused or became part of a text.

    bool hasInputFocus() const { return !m_isReadOnly; }
    bool isEditArea() const override { return !m_isReadOnly; }
    String editedText() const override { return GenerateAllPureText(); }
    /// A link or picture that the change touches goes as a whole.
    void changeLine(const String& before, const String& after) override;
    void InsertText(const String& text);
    RichEditboxTextComponent* InsertTextInCarat(const String& text, const ColourRect& colours = Colour(1, 1, 1));
    RichEditboxGoToComponent* InsertGoToTextInCarat(const String& text, const ColourRect& colours);
    RichEditboxEmotionComponent* InserEmotionInCarat(int id);
    RichEditboxNameLinkComponent* InsertNameLinkInCarat(int64_t roleId, const String& name, int colourType = 0);
    RichEditboxFamilyRecruitLinkComponent* InsertFamilyRecruitInCarat(const FamilyRecruit& family);
    /// Refused without a name, a type or a key.
    RichEditboxTipsLinkComponent* InsertTipsLinkInCarat(const String& name, const String& fontName,
                                                        const TipsTarget& target, const Colour& colour);
    void handleBackspace();
    void handleDelete();

    CaratPos getCaratPos() const { return m_document.placeAt(m_caret); }
    void setCaratPos(const CaratPos& place) { moveCaret(m_document.offsetOf(place)); }
    void setCaratPos(size_t componentIndex, size_t index) { setCaratPos({componentIndex, index}); }
    void SetCaratEnd() { moveCaret(m_document.length()); }
    bool isCaratOnEnd() const { return m_caret >= m_document.length(); }
    bool isCaratOnAllTop() const { return m_caret == 0; }
    bool isPosValid(const CaratPos& place) const;
    Vector2f GetCaratDrawPos() const { return m_document.pointOf(getCaratPos()); }
    void setSelection(const CaratPos& start, const CaratPos& end);
    void clearSelection();
    CaratPos getSelectionStartPos() const { return m_document.placeAt(m_selection.from); }
    CaratPos getSelectionEndPos() const { return m_document.placeAt(m_selection.to); }
    size_t getSelectionLength() const { return m_document.countCharacters(m_selection.from, m_selection.to); }

    // Scrolling, and places on the screen

    CEGUI::Scrollbar* getVertScrollbar() const;
    /// Never shown, and null in a look without one.
    CEGUI::Scrollbar* getHorzScrollbar() const;
    /// On by default: the finger scrolls the text.
    void SetForceHideVerscroll(bool on);
    /// Shows the bar also when all fits, unless it is forced to hide.
    void setShowVertScrollbar(bool on);
    bool isVertScrollbarAlwaysShown() const { return m_forcesScrollbar; }
    // These two only move a read-only box that wraps.
    void HandleTop();
    void HandleEnd();
    /// In the window.
    Rectf getTextRenderArea() const;
    // Null when there is none.
    RichEditboxComponent* GetComponentByPos(const Vector2f& screenPoint) const;
    /// The first link text of the line, wherever in it the point lies.
    RichEditboxLinkTextComponent* GetLinkTextOnPos(const Vector2f& screenPoint) const;
    CaratPos getComponentInfFromPosition(const Vector2f& screenPoint) const;
    /// 0 for a component that isn't shown.
    size_t GetCpnLineIndex(const RichEditboxComponent* component) const;
    // Both leave out the look's border and the centring.
    Vector2f GetLineScreenPos(size_t line) const;
    Vector2f GetCpnScreenPos(const RichEditboxComponent* component) const;

    void onTap(MouseEventArgs& e) override;
    bool onMouseDrag(Recognizer* recognizer) override;
    void initialiseComponents() override;

protected:
    bool validateWindowRenderer(const CEGUI::WindowRenderer* renderer) const override;
    void updateSelf(float elapsed) override;
    void onSized(CEGUI::ElementEventArgs& e) override;
    void onTextChanged(WindowEventArgs& e) override;
    void onCharacter(CEGUI::KeyEventArgs& e) override;
    void onKeyDown(CEGUI::KeyEventArgs& e) override;
    void onKeyUp(CEGUI::KeyEventArgs& e) override;
    void onMouseButtonDown(MouseEventArgs& e) override;
    void onMouseButtonUp(MouseEventArgs& e) override;
    void onMouseMove(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;
    void onMouseWheel(MouseEventArgs& e) override;
    void onCaptureLost(WindowEventArgs& e) override;

private:
    friend class FalagardRichEditbox;

    /// Offsets in the document.
    struct Range {
        size_t from = 0;
        size_t to = 0;

        bool operator==(const Range&) const = default;
    };

    template <class T>
    void restyle(T& setting, T value)
    {
        if (std::exchange(setting, value) != value)
            invalidate();
    }

    void addRichEditboxProperties();
    void fire(const String& event);
    FalagardRichEditbox& renderer() const;
    /// False while the look is being applied or taken away.
    bool hasLook() const;

    /// Lays out what is new, and sets up the scroll bar.
    void format(bool forcesEmotions = false);
    void layOut(bool forcesEmotions);
    void scrollTo(float position);
    Vector2f contentPoint(const Vector2f& screenPoint) const;
    std::optional<size_t> indexOf(const RichEditboxComponent* component) const;

    void moveCaret(size_t offset);
    void select(size_t one, size_t other);
    void stepCaret(bool forward, bool extendsSelection);
    /// The selection instead, when there is one.
    void erase(Range range);
    template <class Component>
    Component* InsertComponentInCarat(std::shared_ptr<Component> component, bool isLimited = true);
    void acceptText();
    void tellOfEdit();

    ComponentPtr linkTextOfLineAt(const Vector2f& point) const;
    ComponentPtr pressableAt(const Vector2f& screenPoint) const;
    void setHovered(const ComponentPtr& component);

    RichDocument m_document;
    std::vector<ComponentPtr> m_waiting;
    /// The animations that were in view at the last drawing.
    std::vector<std::weak_ptr<RichEditboxComponent>> m_animated;
    std::weak_ptr<RichEditboxComponent> m_hovered, m_pressed;

    size_t m_caret = 0;
    size_t m_anchor = 0; ///< where a selection by dragging or by keys began
    Range m_selection;
    bool m_isDragging = false;
    bool m_isEnterHeld = false;
    bool m_isLocked = false;

    bool m_isReadOnly = false;
    bool m_wrapsWords = true;
    bool m_hasBackground = true;
    bool m_centresVertically = false;
    bool m_centresHorizontally = false;
    bool m_selectsLines = false;
    bool m_topAfterLoadFont = false;
    bool m_hidesScrollbar = true;
    bool m_forcesScrollbar = false;
    unsigned m_maxTextLength = 32767;
    uint32_t m_textColour = 0xFFFFFFFF;
    float m_lineSpace = 1;
    Vector2f m_emotionScale{1, 1};
    const CEGUI::Image* m_selectionBrush = nullptr;
};

} // namespace gui
