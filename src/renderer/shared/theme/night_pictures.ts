/** Dark drawings on a clear ground, which would vanish by night. */
export const INVERTED_PICTURES: readonly string[] = [
  '.list-card__item .mask',
  '.m-logo',
  '.mentra-route .welcome-hero-art-image',
  '.mentra-route .welcome-icon-image',
  '.mentra-route .chat-header .header-action-icon',
  '.mentra-route .chat-header .skill-btn img',
  '.mentra-route .chat-input-toolbar .icon-btn img',
  '.mentra-route .audio-input-button img',
  '.mentra-route .chat-input-chip::before',
  '.mentra-route .message-skill-chip::before',
  '.mentra-route .chat-input-chip__close',
  '.mentra-route .attach-menu-item-arrow',
  '.mentra-route .send-btn.pause .pause-glyph',
  '.mentra-route .orvel-workspace-icon-image',
  '.mentra-route .message-attachment-icon-image',
  '.mentra-route .history-back-icon',
  '.mentra-route .history-create-icon',
  '.mentra-route .history-delete-icon',
]

/**
 * Colours that are the content: the editor's swatches, what stands in its frame, and a handwritten page. The first words
 * of a new note have theirs from a darkened page.
 */
export const KEPT_INLINE_STYLES: readonly string[] = [
  '.tox-swatch',
  '.tox-swatches *',
  '.tox-edit-area__iframe',
  '.ai-page__item *',
  '.type-ahead',
]

const MIXTURE_PAPERS = [1, 2, 3, 4, 5, 6, 7].map(
  (layer) => `.fusion-note-page-container .background-layer .bg-render.bg-${layer}`,
)

/** Photographs and papers that are shown as they are. */
export const KEPT_PICTURES: readonly string[] = [
  '.custom-preview-root',
  '.custom-preview-root img',
  '.custom-preview-root .checked-img',
  ...MIXTURE_PAPERS,
]
