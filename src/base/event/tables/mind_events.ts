/** The window's mind map and its tool bar. */
export interface MindEvents {
  'show-mind': []
  'hide-mind': []
  'mind-container-click': []
  'set-scale': [percent: unknown]
  'set-history': [history: unknown]
}
