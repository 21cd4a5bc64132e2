/*!
 * Many of these drawings come from Tabler Icons, Copyright (c) 2020-2026 Paweł Kuna, MIT License: see
 * LICENSE-tabler-icons.
 */

// Drawn by scripts/icons/make.ts; change the drawings there.

export const ICON_MARKUPS = {
  dragRecord:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3 3.5h10A1.5 1.5 0 0 1 14.5 5v6a1.5 1.5 0 0 1-1.5 1.5H3A1.5 1.5 0 0 1 1.5 11V5A1.5 1.5 0 0 1 3 3.5zM5.2 8.7a1.2 1.2 0 1 0 0-2.4 1.2 1.2 0 0 0 0 2.4zM10.8 8.7a1.2 1.2 0 1 0 0-2.4 1.2 1.2 0 0 0 0 2.4zM6.4 7.5h3.2M5 12.5l.9-1.5h4.2l.9 1.5" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  dragComplex:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M11.2 2.6l2.2 2.2-5.6 5.6-2.9.7.7-2.9zM2.5 13.5c1.2-.9 2.2.7 3.4 0s2.2.7 3.4 0 2.2.7 3.4 0" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  dragRich:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 2.5h7A1.5 1.5 0 0 1 13 4v8a1.5 1.5 0 0 1-1.5 1.5h-7A1.5 1.5 0 0 1 3 12V4a1.5 1.5 0 0 1 1.5-1.5zM6 5.5h4M8 5.5v5" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  dragMixture:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 13.5H4.5A1.5 1.5 0 0 1 3 12V4a1.5 1.5 0 0 1 1.5-1.5h6A1.5 1.5 0 0 1 12 4v2.5M5.5 5.5h4M5.5 8h2M13 8.4l1.4 1.4-4 4-1.9.5.5-1.9z" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  dragMind:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 6.5h3v3h-3zM4.5 8h7M11 3.5H9.5c-1.6 0-1.4 4.5-3 4.5 1.6 0 1.4 4.5 3 4.5H11M11.5 2.5h3v2h-3zM11.5 7h3v2h-3zM11.5 11.5h3v2h-3z" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  attachedNote:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 4.17a1.67 1.67 0 0 1 1.67-1.67h8.33a1.67 1.67 0 0 1 1.67 1.67v11.67a1.67 1.67 0 0 1-1.67 1.67h-8.33a1.67 1.67 0 0 1-1.67-1.67l0-11.67M7.83 5.83l5 0M7.83 9.17l5 0M7.83 12.5l3.33 0" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  attachedMarkdown:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 6.17a1.67 1.67 0 0 1 1.67-1.67h11.67a1.67 1.67 0 0 1 1.67 1.67v8.33a1.67 1.67 0 0 1-1.67 1.67h-11.67a1.67 1.67 0 0 1-1.67-1.67v-8.33M5.83 12.83v-5l1.67 1.67l1.67-1.67v5M11.67 11.17l1.67 1.67l1.67-1.67m-1.67 1.67v-5" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
} as const
