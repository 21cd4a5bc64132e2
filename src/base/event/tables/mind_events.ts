/** The window's mind map and its tool bar. */
export interface MindEvents {
  'show-mind': []
  'hide-mind': []
  'mind-container-click': []
  'set-scale': [percent: number]
  'set-history': [history: { currentIndex: number; historyLength: number }]
}
