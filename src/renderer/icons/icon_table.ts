/*!
 * Many of these drawings come from Tabler Icons, Copyright (c) 2020-2026 Paweł Kuna, MIT License: see
 * LICENSE-tabler-icons.
 */

// Drawn by scripts/icons/make.ts; change the drawings there.

export const ICON_TABLE = {
  SVG_arrowDown:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><g opacity="0.7"><path d="M5 7l4 4 4-4" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></g></svg>',
  SVG_bianlanShow:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 3.5h8A1.5 1.5 0 0 1 13.5 5v6a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 11V5A1.5 1.5 0 0 1 4 3.5zM5.5 6v4" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_bianlanHide:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 3.5h8A1.5 1.5 0 0 1 13.5 5v6a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 11V5A1.5 1.5 0 0 1 4 3.5z" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M5 5.5h2.5v5H5a.5.5 0 0 1-.5-.5V6a.5.5 0 0 1 .5-.5z" fill="#999999"/></svg>',
  SVG_search:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 10a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM9 9l3 3" stroke="#ABABAB" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_folder:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 5.5A1.5 1.5 0 0 1 4 4h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 15.5 7v5.5A1.5 1.5 0 0 1 14 14H4a1.5 1.5 0 0 1-1.5-1.5z" stroke="#CDCDCD" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_selectedFolder:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5z" fill="#6090DD"/><path d="M2 7.5h12" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_addFolder:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5zM8 7v4M6 9h4" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_addFolderSelected:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5z" fill="#6090DD"/><path d="M8 7v4M6 9h4" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_editFolder:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 13H3a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v.5M13 8.4l1.4 1.4-4 4-1.9.5.5-1.9z" stroke="#6090DD" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_defalutFolder:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 14H4a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 4 4h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 15.5 7v1" stroke="#CDCDCD" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M13.5 10l2.4 1.4v2.7l-2.4 1.4-2.4-1.4v-2.7z" stroke="#CDCDCD" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><circle cx="13.5" cy="12.7" r="0.8" fill="#CDCDCD"/></svg>',
  SVG_selectedDefalutFolder:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5z" fill="#6090DD"/><path d="M2 7.5h12" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M12 7.6l3.4 2v3.9l-3.4 2-3.4-2V9.6z" fill="white"/><path d="M12 8.8l2.4 1.4v2.7L12 14.3l-2.4-1.4v-2.7z" fill="#6090DD"/><circle cx="12" cy="11.55" r="0.9" fill="white"/></svg>',
  SVG_folderNoteList:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4A1.5 1.5 0 0 1 3 2.5h2.2c.4 0 .7.1 1 .4l.8.8H11A1.5 1.5 0 0 1 12.5 5.2V10a1.5 1.5 0 0 1-1.5 1.5H3A1.5 1.5 0 0 1 1.5 10z" stroke="#CDCDCD" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_allNotes:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 2.5h2a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM10.5 2.5h2a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM3.5 9.5h2a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM10.5 9.5h2a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1z" stroke="#CDCDCD" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_selectedAllNotes:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 3h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM11 3h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1h-3a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM4 10h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1v-3a1 1 0 0 1 1-1zM11 10h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1h-3a1 1 0 0 1-1-1v-3a1 1 0 0 1 1-1z" fill="#6090DD"/></svg>',
  SVG_syncDone:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.7 12.5h6.6a2.7 2.7 0 0 0 .6-5.33A4 4 0 0 0 4.2 7.6a2.5 2.5 0 0 0 .5 4.9zM6.3 9.5l1.3 1.2 2.2-2.4" stroke="black" stroke-opacity="0.5" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_recycle:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 4.5h11M6 4.5V3.2c0-.4.3-.7.7-.7h2.6c.4 0 .7.3.7.7v1.3M4 4.5l.5 7.6c0 .8.7 1.4 1.5 1.4h4c.8 0 1.5-.6 1.5-1.4l.5-7.6M6.7 7.5l.2 3M9.3 7.5l-.2 3" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_document:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5zM5.5 9h5M8.5 7l2 2-2 2" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_cloud:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><g clip-path="url(#clip0_4021_2720)"><path d="M4.2 11h5.6a2.3 2.3 0 0 0 .5-4.55A3.4 3.4 0 0 0 3.8 6.8 2.1 2.1 0 0 0 4.2 11z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></g><defs><clipPath id="clip0_4021_2720"><rect width="14" height="14" fill="white"/></clipPath></defs></svg>',
  SVG_calendar:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 3h7A1.5 1.5 0 0 1 12 4.5v6a1.5 1.5 0 0 1-1.5 1.5h-7A1.5 1.5 0 0 1 2 10.5v-6A1.5 1.5 0 0 1 3.5 3zM2 6h10M4.5 1.8v2.4M9.5 1.8v2.4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_addNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8.5 3.5v10M3.5 8.5h10" stroke="#1A5DC9" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_downNote:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 5L6 7.5 8.5 5" stroke="#9EB1D0" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_upNote:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 7.5L6 5 8.5 7.5" stroke="#9EB1D0" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_noteTypeArrow:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 5L6 7.5 8.5 5" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_noteTypeArrowUp:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 7.5L6 5 8.5 7.5" stroke="black" stroke-opacity="0.6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_noteSort:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 4.5h6M2.5 8h4.5M2.5 11.5h3M11.5 4v8M9.5 10l2 2 2-2" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_noteUpdateTime:
    '<svg width="12" height="13" viewBox="0 0 12 13" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 11.5a4.8 4.8 0 1 0 0-9.6 4.8 4.8 0 0 0 0 9.6zM6 4v2.7l1.8 1.1" stroke="#808080" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_recordIcon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3 3.5h10A1.5 1.5 0 0 1 14.5 5v6a1.5 1.5 0 0 1-1.5 1.5H3A1.5 1.5 0 0 1 1.5 11V5A1.5 1.5 0 0 1 3 3.5zM5.2 8.7a1.2 1.2 0 1 0 0-2.4 1.2 1.2 0 0 0 0 2.4zM10.8 8.7a1.2 1.2 0 1 0 0-2.4 1.2 1.2 0 0 0 0 2.4zM6.4 7.5h3.2M5 12.5l.9-1.5h4.2l.9 1.5" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_complexIcon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M11.2 2.6l2.2 2.2-5.6 5.6-2.9.7.7-2.9zM2.5 13.5c1.2-.9 2.2.7 3.4 0s2.2.7 3.4 0 2.2.7 3.4 0" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_richIcon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 2.5h7A1.5 1.5 0 0 1 13 4v8a1.5 1.5 0 0 1-1.5 1.5h-7A1.5 1.5 0 0 1 3 12V4a1.5 1.5 0 0 1 1.5-1.5zM6 5.5h4M8 5.5v5" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mindIcon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 6.5h3v3h-3zM4.5 8h7M11 3.5H9.5c-1.6 0-1.4 4.5-3 4.5 1.6 0 1.4 4.5 3 4.5H11M11.5 2.5h3v2h-3zM11.5 7h3v2h-3zM11.5 11.5h3v2h-3z" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_recordIconHollow:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 3h9a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM5 7.8a1 1 0 1 0 0-2 1 1 0 0 0 0 2zM9 7.8a1 1 0 1 0 0-2 1 1 0 0 0 0 2zM6 6.8h2" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_complexIconHollow:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.7 2.2l1.9 1.9-4.8 4.8-2.5.6.6-2.5zM2 12c1-.8 1.9.6 2.9 0s1.9.6 2.9 0 1.9.6 2.9 0" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mindIconHollow:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 6h2v2h-2zM3.5 7h7M10 3H8.7C7.2 3 7.4 7 5.9 7c1.5 0 1.3 4 2.8 4H10M10.5 2h2v2h-2zM10.5 6h2v2h-2zM10.5 10h2v2h-2z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_richIconHollow:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 2h6a1.5 1.5 0 0 1 1.5 1.5v7A1.5 1.5 0 0 1 10 12H4a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 4 2zM5 4.5h4M7 4.5v3M5 10h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_noteFlag:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 12.5v-10" stroke="#B2392B" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M3.5 2h7.2c.5 0 .7.5.4.9L9.6 5l1.5 2.1c.3.4.1.9-.4.9H3.5z" fill="#B2392B"/></svg>',
  SVG_noteBgFlag:
    '<svg width="12" height="18" viewBox="0 0 12 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M0 0h12v17.2L6 13l-6 4.2z" fill="#B2392B"/></svg>',
  SVG_noteFlagHollow:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 12.5v-10h7L8.8 5l1.7 2.5h-7" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_noteEncryptHollow:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 6h6a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V7a1 1 0 0 1 1-1zM4.7 6V4.3a2.3 2.3 0 0 1 4.6 0V6" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_encryptNoteIcon:
    '<svg width="11" height="13" viewBox="0 0 11 13" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3 5.5V4a2.5 2.5 0 0 1 5 0v1.5" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M2 5.5h7a1 1 0 0 1 1 1V11a1 1 0 0 1-1 1H2a1 1 0 0 1-1-1V6.5a1 1 0 0 1 1-1z" fill="#999999"/><path d="M5.5 7.6a1 1 0 0 1 .5 1.9v.9H5v-.9a1 1 0 0 1 .5-1.9z" fill="white"/></svg>',
  SVG_syncSuccess:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.7 12.5h6.6a2.7 2.7 0 0 0 .6-5.33A4 4 0 0 0 4.2 7.6a2.5 2.5 0 0 0 .5 4.9zM6.3 9.5l1.3 1.2 2.2-2.4" stroke="#808080" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_syncFailed:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.7 12.5h6.6a2.7 2.7 0 0 0 .6-5.33A4 4 0 0 0 4.2 7.6a2.5 2.5 0 0 0 .5 4.9zM9.8 8.6a2 2 0 1 0 .2 1.6M10 7.3v1.5H8.5" stroke="#808080" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_syncLoading:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.7 12.5h6.6a2.7 2.7 0 0 0 .6-5.33A4 4 0 0 0 4.2 7.6a2.5 2.5 0 0 0 .5 4.9z" stroke="#808080" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><circle cx="5.6" cy="9.7" r="0.75" fill="#808080"/><circle cx="8" cy="9.7" r="0.75" fill="#808080"/><circle cx="10.4" cy="9.7" r="0.75" fill="#808080"/></svg>',
  SVG_saveNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 2.5h6.5l3 3V12a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5zM5.5 2.5v3h4v-3M5 13.5v-4h6v4" stroke="black" stroke-opacity="0.5" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_popperSelected:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 6.5L5 9l4.5-5.5" stroke="#6090DD" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_sortCreate:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7.5 2H3.2C2.5 2 2 2.5 2 3.2v7.6c0 .7.5 1.2 1.2 1.2h7.6c.7 0 1.2-.5 1.2-1.2V6.5M6 8l6-6" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_sortUpdate:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 12.2A5.2 5.2 0 1 0 7 1.8a5.2 5.2 0 0 0 0 10.4zM7 4v3l2 1.3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_sortAsc:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2 3h3M2 7h4.5M2 11h5M10.5 11V3M8.5 5l2-2 2 2" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_sortDesc:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2 3h5M2 7h4.5M2 11h3M10.5 3v8M8.5 9l2 2 2-2" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_sortList:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.5 3H12M5.5 7H12M5.5 11H12" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><circle cx="2.5" cy="3" r="0.85" fill="#3E68AA"/><circle cx="2.5" cy="7" r="0.85" fill="#3E68AA"/><circle cx="2.5" cy="11" r="0.85" fill="#3E68AA"/></svg>',
  SVG_sortCard:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 2h2.4a.5.5 0 0 1 .5.5v2.4a.5.5 0 0 1-.5.5H2.5a.5.5 0 0 1-.5-.5V2.5a.5.5 0 0 1 .5-.5zM9.1 2h2.4a.5.5 0 0 1 .5.5v2.4a.5.5 0 0 1-.5.5H9.1a.5.5 0 0 1-.5-.5V2.5a.5.5 0 0 1 .5-.5zM2.5 8.6h2.4a.5.5 0 0 1 .5.5v2.4a.5.5 0 0 1-.5.5H2.5a.5.5 0 0 1-.5-.5V9.1a.5.5 0 0 1 .5-.5zM9.1 8.6h2.4a.5.5 0 0 1 .5.5v2.4a.5.5 0 0 1-.5.5H9.1a.5.5 0 0 1-.5-.5V9.1a.5.5 0 0 1 .5-.5z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_addRichIcon:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6.5 12H4a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 4 2h6a1.5 1.5 0 0 1 1.5 1.5v3M5 4.8h4M7 4.8v3.7M10.5 8.5v4M8.5 10.5h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_addMindICon:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 5.5h2v2h-2zM3.5 6.5h3M10 2.5H8.5c-1.5 0-.8 4-2 4 1.2 0 .5 4 2 4M10.5 1.5h2v2h-2zM10.5 8.5v4M8.5 10.5h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_noteBackIcon:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M14.5 9h-11M8 4.5L3.5 9 8 13.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_richStyle:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 14L6 4.5h.5L10 14M3.7 11h5.1M12 6.5h3.5M12 10h3.5M12 13.5h3.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_moreNote:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="9" cy="4.5" r="1.1" fill="black"/><circle cx="9" cy="9" r="1.1" fill="black"/><circle cx="9" cy="13.5" r="1.1" fill="black"/></svg>',
  SVG_fullNote:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M10.5 3.5h4V7.5M14.5 3.5l-4.5 4.5M7.5 14.5h-4v-4M3.5 14.5L8 10" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_shareNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 9.5v-7M5.5 5L8 2.5 10.5 5M2.5 9v3A1.5 1.5 0 0 0 4 13.5h8a1.5 1.5 0 0 0 1.5-1.5V9" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_richSearch:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 10a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM9 9l3 3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_richShortcut:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 5.5a1 1 0 0 1 1-1h8a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1h-8a1 1 0 0 1-1-1l0-4M4.5 6.5l0 0.01M6.5 6.5l0 0.01M8.5 6.5l0 0.01M10.5 6.5l0 0.01M4.5 8.5l0 0.01M10.5 8.5l0 0.01M6.5 8.5l2 0.01" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_richPageinfo:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 7a5.5 5.5 0 1 0 11 0a5.5 5.5 0 0 0-11 0M7 5.17h0.01M6.39 7h0.61v2.44h0.61" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_richHistory:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6.72 4.5l0 2.33l1.17 1.17M1.5 6.25a5.25 5.25 0 1 1 0.29 2.33m-0.29 2.92v-2.92h2.92" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarSetting:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 3.5h9A1.5 1.5 0 0 1 15 5v8.5a1.5 1.5 0 0 1-1.5 1.5h-9A1.5 1.5 0 0 1 3 13.5V5a1.5 1.5 0 0 1 1.5-1.5zM3 7h12M6.5 2v3M11.5 2v3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><rect x="9.5" y="8.5" width="8" height="9" fill="white"/><path d="M13.5 9.5l2.9 1.7v3.3l-2.9 1.7-2.9-1.7v-3.3z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><circle cx="13.5" cy="12.85" r="1" fill="black"/></svg>',
  SVG_calendarStar:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.01 13.33l-4.64 2.44l0.89-5.16l-3.76-3.66l5.18-0.75l2.32-4.7l2.32 4.7l5.18 0.75l-3.76 3.66l0.89 5.16l-4.62-2.44" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_reportNew:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6.5 2.5v8M2.5 6.5h8" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarMode:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5 4.5h10A1.5 1.5 0 0 1 16.5 6v9a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V6A1.5 1.5 0 0 1 5 4.5zM3.5 8.5h13M7 3v3M13 3v3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarModeActive:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5 4.5h10A1.5 1.5 0 0 1 16.5 6v9a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V6A1.5 1.5 0 0 1 5 4.5z" fill="#CCE0FF"/><path d="M5 4.5h10A1.5 1.5 0 0 1 16.5 6v3h-13V6A1.5 1.5 0 0 1 5 4.5z" fill="#2256A7"/><path d="M5 4.5h10A1.5 1.5 0 0 1 16.5 6v9a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V6A1.5 1.5 0 0 1 5 4.5zM7 3v3M13 3v3" stroke="#2256A7" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_taskMode:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5 3.5h10A1.5 1.5 0 0 1 16.5 5v10a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V5A1.5 1.5 0 0 1 5 3.5zM6.5 7.5h.6M9.5 7.5h4M6.5 12.5h.6M9.5 12.5h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_taskModeActive:
    '<svg width="20" height="20" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5z" fill="#CCE0FF"/><path d="M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5zM5 6h.5M7.5 6H11M5 10h.5M7.5 10H11" stroke="#2256A7" stroke-width="1" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_annotationMode:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M11 1.5l1.5 1.5L8 7.5l-2 .5.5-2zM1.5 11S4 7.5 8 7.5s6.5 3.5 6.5 3.5-2.5 3.5-6.5 3.5S1.5 11 1.5 11z" stroke="black" stroke-opacity="0.7" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><circle cx="8" cy="11" r="1.2" fill="black" fill-opacity="0.7"/></svg>',
  SVG_annotationModeHidden:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M11 1.5l1.5 1.5L8 7.5l-2 .5.5-2zM1.5 11S4 7.5 8 7.5s6.5 3.5 6.5 3.5-2.5 3.5-6.5 3.5S1.5 11 1.5 11zM2.5 2.5l11 12" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><circle cx="8" cy="11" r="1.2" fill="#3E68AA"/></svg>',
  SVG_ocr:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 6V4A1.5 1.5 0 0 1 4 2.5h2M12 2.5h2A1.5 1.5 0 0 1 15.5 4v2M15.5 12v2a1.5 1.5 0 0 1-1.5 1.5h-2M6 15.5H4A1.5 1.5 0 0 1 2.5 14v-2M6.5 6.5h5M9 6.5v5.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_scheduleReportIcon:
    '<svg width="16" height="17" viewBox="0 0 16 17" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 1.5h8A1.5 1.5 0 0 1 13.5 3v11a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 14V3A1.5 1.5 0 0 1 4 1.5z" fill="#709EB4"/><path d="M5.5 5.5h5M5.5 8.5h5M5.5 11.5h3" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_scheduleLinkNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 8.8a2.4 2.4 0 0 0 3.4 0l2-2A2.4 2.4 0 0 0 8 3.4l-.5.5M8.2 6.6a2.4 2.4 0 0 0-3.4 0l-2 2A2.4 2.4 0 0 0 6.2 12l.5-.5M12 9.5v4M10 11.5h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_scheduleLinkNoteCustom:
    '<svg width="16" height="17" viewBox="0 0 16 17" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6.7 9.3a2.6 2.6 0 0 0 3.7 0l2.3-2.3A2.6 2.6 0 0 0 9 3.3l-.6.6M9.3 6.7a2.6 2.6 0 0 0-3.7 0L3.3 9A2.6 2.6 0 0 0 7 12.7l.6-.6" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_arrowRight:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 4.5L11.5 9 7 13.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_arrowLeft:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M11 4.5L6.5 9 11 13.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_recordMore:
    '<svg width="19" height="18" viewBox="0 0 19 18" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="9.5" cy="4.5" r="1.1" fill="black"/><circle cx="9.5" cy="9" r="1.1" fill="black"/><circle cx="9.5" cy="13.5" r="1.1" fill="black"/></svg>',
  SVG_recordSearch:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 13A5 5 0 1 0 8 3a5 5 0 0 0 0 10zM11.7 11.7l3.8 3.8" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_recordFullScreen:
    '<svg width="19" height="18" viewBox="0 0 19 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M11 3.5h4.5V8M15.5 3.5l-5 5M8 14.5H3.5V10M3.5 14.5l5-5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_recordFullScreenCancel:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M14.5 8H10V3.5M10 8l5-5M3.5 10H8v4.5M8 10l-5 5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarDialog:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="8" cy="8" r="6.5" fill="#4F7EBE"/><path d="M5.2 8.2l2 2 3.6-4" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_thingDialog:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="8" cy="8" r="6.5" fill="#4F7EBE"/><path d="M5.2 8.2l2 2 3.6-4" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_dialogClose:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 4.5l9 9M13.5 4.5l-9 9" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarDialogTime:
    '<svg width="16" height="18" viewBox="0 0 16 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 15A6 6 0 1 0 8 3a6 6 0 0 0 0 12zM8 5.8V9l2.3 1.4" stroke="black" stroke-opacity="0.3" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarDialogRemider:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 11V7a3.5 3.5 0 0 1 7 0v4l1 1.5h-9zM6.8 14.2c.7.4 1.7.4 2.4 0M8 2v1.5" stroke="black" stroke-opacity="0.3" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarDialogRepeat:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M13 6.3A5.3 5.3 0 1 0 13.3 8.8M13.3 3.5v3h-3" stroke="black" stroke-opacity="0.3" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarDialogNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6.7 9.3a2.6 2.6 0 0 0 3.7 0l2.3-2.3A2.6 2.6 0 0 0 9 3.3l-.6.6M9.3 6.7a2.6 2.6 0 0 0-3.7 0L3.3 9A2.6 2.6 0 0 0 7 12.7l.6-.6" stroke="black" stroke-opacity="0.3" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarDialogContent:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><rect x="2.5" y="3" width="11" height="1.25" rx="0.6" fill="black" fill-opacity="0.3" stroke="white" stroke-width="0.05"/><rect x="2.5" y="6" width="11" height="1.25" rx="0.6" fill="black" fill-opacity="0.3" stroke="white" stroke-width="0.05"/><rect x="2.5" y="9" width="11" height="1.25" rx="0.6" fill="black" fill-opacity="0.3" stroke="white" stroke-width="0.05"/><rect x="2.5" y="12" width="7" height="1.25" rx="0.6" fill="black" fill-opacity="0.3" stroke="white" stroke-width="0.05"/></svg>',
  SVG_backNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6.17 9.83l-2.67-2.67l2.67-2.67M3.5 7.17h7.33a2.67 2.67 0 1 1 0 5.33h-0.67" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_cloud2:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.7 12.5h6.6a2.7 2.7 0 0 0 .6-5.33A4 4 0 0 0 4.2 7.6a2.5 2.5 0 0 0 .5 4.9z" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_article:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 3.83a1.33 1.33 0 0 1 1.33-1.33h9.33a1.33 1.33 0 0 1 1.33 1.33v8a1.33 1.33 0 0 1-1.33 1.33h-9.33a1.33 1.33 0 0 1-1.33-1.33l0-8M5.17 5.17h6.67M5.17 7.83h6.67M5.17 10.5h6.67" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_reocr:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M14.3 7A5.8 5.8 0 1 0 14.8 9.6M14.8 3.8v3.4h-3.4" stroke="black" stroke-opacity="0.7" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_richOpen:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 3.88h-4.12a1.38 1.38 0 0 0-1.37 1.38v6.88a1.38 1.38 0 0 0 1.38 1.38h6.88a1.38 1.38 0 0 0 1.38-1.37v-4.12M7.31 8.69l6.19-6.19M10.06 2.5h3.44v3.44" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_appendNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 2.5h7a1.5 1.5 0 0 1 1.5 1.5v8a1.5 1.5 0 0 1-1.5 1.5h-7a1.5 1.5 0 0 1-1.5-1.5v-8a1.5 1.5 0 0 1 1.5-1.5zM8 5.5v5M5.5 8h5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_thingMore:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="9" cy="4.5" r="1.1" fill="#141718" fill-opacity="0.5"/><circle cx="9" cy="9" r="1.1" fill="#141718" fill-opacity="0.5"/><circle cx="9" cy="13.5" r="1.1" fill="#141718" fill-opacity="0.5"/></svg>',
  SVG_arrowBottom:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 5.5L7 8.5 10 5.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_arrowTop:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 8.5L7 5.5 10 8.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarArrowRight:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.5 4l3 3-3 3" stroke="black" stroke-opacity="0.5" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarDialogClose:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.5 5.5l9 9M14.5 5.5l-9 9" stroke="black" stroke-opacity="0.5" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarReportRestart:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M14.3 7A5.8 5.8 0 1 0 14.8 9.6M14.8 3.8v3.4h-3.4" stroke="black" stroke-opacity="0.7" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarTabIcon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 3h8a1.5 1.5 0 0 1 1.5 1.5V12a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4.5A1.5 1.5 0 0 1 4 3z" fill="#4F7EBE"/><path d="M5.5 2v2M10.5 2v2" stroke="#4F7EBE" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M4.5 7h7" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_thingTabIcon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5z" fill="#4F7EBE"/><path d="M5 6h.5M7.5 6H11M5 10h.5M7.5 10H11" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_calendarLinkNote:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><mask id="calendar_link_hairline" style="mask-type:alpha"><rect width="18" height="18" fill="black"/></mask><path d="M7 3h7a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM7 11h7a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM6 5H4a1 1 0 0 0-1 1v6a1 1 0 0 0 1 1h2" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><g mask="url(#calendar_link_hairline)"><path d="M6 9h9" stroke="white" stroke-width="0.05" stroke-linecap="round" stroke-linejoin="round"/></g></svg>',
  SVG_rightIcon:
    '<svg width="13" height="12" viewBox="0 0 13 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 6.5L5.2 9.2l5.3-6" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_indent:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8.5 4h5M2.5 8h11M2.5 12h11" stroke="white" stroke-width="1.3" stroke-linecap="round" stroke-linejoin="round"/><path d="M8.5 4h5M2.5 8h11M2.5 12h11" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M5.5 2v4l-3-2z" fill="black"/></svg>',
  SVG_noindent:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8.5 4h5M2.5 8h11M2.5 12h11" stroke="white" stroke-width="1.3" stroke-linecap="round" stroke-linejoin="round"/><path d="M8.5 4h5M2.5 8h11M2.5 12h11" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M2.5 2v4l3-2z" fill="black"/></svg>',
  SVG_speaker:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><mask id="speaker_hairline" style="mask-type:alpha"><rect width="14" height="14" fill="black"/></mask><path d="M7.5 2H3.2C2.5 2 2 2.5 2 3.2v7.6c0 .7.5 1.2 1.2 1.2h7.6c.7 0 1.2-.5 1.2-1.2V6.5M6 8l6-6" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><g mask="url(#speaker_hairline)"><path d="M6.5 8.5L12.5 2.5" stroke="white" stroke-width="0.05" stroke-linecap="round" stroke-linejoin="round"/></g></svg>',
  SVG_time:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 12.2A5.2 5.2 0 1 0 7 1.8a5.2 5.2 0 0 0 0 10.4zM7 4v3l2 1.3" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraHistory:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.21 6.5l0 3l1.5 1.5M2.5 8.75a6.75 6.75 0 1 1 0.38 3m-0.37 3.75v-3.75h3.75" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraSettings:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8.26 3.8c0.32-1.3 2.17-1.3 2.48 0a1.28 1.28 0 0 0 1.91 0.79c1.14-0.7 2.45 0.61 1.76 1.76a1.28 1.28 0 0 0 0.79 1.91c1.3 0.32 1.3 2.17 0 2.48a1.28 1.28 0 0 0-0.79 1.91c0.7 1.14-0.61 2.45-1.76 1.76a1.28 1.28 0 0 0-1.91 0.79c-0.32 1.3-2.17 1.3-2.48 0a1.28 1.28 0 0 0-1.91-0.79c-1.14 0.7-2.45-0.61-1.76-1.76a1.28 1.28 0 0 0-0.79-1.91c-1.3-0.32-1.3-2.17 0-2.48a1.28 1.28 0 0 0 0.79-1.91c-0.7-1.14 0.61-2.45 1.76-1.76c0.74 0.45 1.7 0.05 1.91-0.79M7.28 9.5a2.22 2.22 0 1 0 4.45 0a2.22 2.22 0 0 0-4.45 0" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_complexEditMind:
    '<svg width="38" height="32" viewBox="0 0 38 32" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M20 9.5h-6.5A1.5 1.5 0 0 0 12 11v11.5A1.5 1.5 0 0 0 13.5 24H25a1.5 1.5 0 0 0 1.5-1.5V16M18 18l8.5-8.5" stroke="currentColor" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_warning:
    '<svg width="10" height="10" viewBox="0 0 10 10" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5 9.2A4.2 4.2 0 1 0 5 .8a4.2 4.2 0 0 0 0 8.4zM5 4.8v2" stroke="black" stroke-opacity="0.5" stroke-width="1" stroke-linecap="round" stroke-linejoin="round"/><circle cx="5" cy="3" r="0.6" fill="black" fill-opacity="0.5"/></svg>',
  SVG_encryptNoteIcon2:
    '<svg width="32" height="36" viewBox="0 0 32 36" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8.5 15v-4a7.5 7.5 0 0 1 15 0v4M6 15.5h20a2 2 0 0 1 2 2V31a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V17.5a2 2 0 0 1 2-2zM16 22.5v4" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_writeRecord:
    '<svg width="28" height="28" viewBox="0 0 28 28" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.5 6.5A2 2 0 0 1 11.5 8.5v2.5a2 2 0 0 1-4 0V8.5a2 2 0 0 1 2-2zM6 11.5a3.5 3.5 0 0 0 7 0M9.5 15v2.5M15.5 7.5h2.5A1.5 1.5 0 0 1 19.5 9v2.5M17.5 9.8l2 2 2-2M14.5 14.5h6a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1h-6a1 1 0 0 1-1-1v-5a1 1 0 0 1 1-1zM15.5 20l2-4 2 4M16.2 18.7h2.6" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_writeRecordActive:
    '<svg width="28" height="28" viewBox="0 0 28 28" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.5 6.5A2 2 0 0 1 11.5 8.5v2.5a2 2 0 0 1-4 0V8.5a2 2 0 0 1 2-2zM6 11.5a3.5 3.5 0 0 0 7 0M9.5 15v2.5M15.5 7.5h2.5A1.5 1.5 0 0 1 19.5 9v2.5M17.5 9.8l2 2 2-2M14.5 14.5h6a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1h-6a1 1 0 0 1-1-1v-5a1 1 0 0 1 1-1zM15.5 20l2-4 2 4M16.2 18.7h2.6" stroke="#4F7EBE" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_copy:
    '<svg width="28" height="28" viewBox="0 0 28 28" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.83 12.06a2.22 2.22 0 0 1 2.22-2.22h7.22a2.22 2.22 0 0 1 2.22 2.22v7.22a2.22 2.22 0 0 1-2.22 2.22h-7.22a2.22 2.22 0 0 1-2.22-2.22l0-7.22M7.34 17.95a1.67 1.67 0 0 1-0.84-1.45v-8.33c0-0.92 0.75-1.67 1.67-1.67h8.33c0.63 0 0.97 0.32 1.25 0.83" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_export_opus_icon:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M10.5 2H5a1.5 1.5 0 0 0-1.5 1.5v11A1.5 1.5 0 0 0 5 16h8a1.5 1.5 0 0 0 1.5-1.5V6zM10.5 2v4h4" stroke="#878787" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M2 8h14a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1H2a1 1 0 0 1-1-1V9a1 1 0 0 1 1-1z" fill="#878787"/><path d="M3.72 9.4a1.12 1.6 0 0 1 0 3.2a1.12 1.6 0 0 1 0-3.2zM5.72 12.6V9.4h1.12a0.96 0.96 0 0 1 0 1.92H5.72M8.68 9.4v2.16a1 1 0 0 0 2 0V9.4M13.4 9.88C13.08 9.32 11.72 9.24 11.72 10.2c0 0.96 1.76 0.64 1.76 1.68C13.48 12.84 11.88 12.76 11.56 12.12" stroke="white" stroke-width="0.8" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_export_mp3_icon:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 13.25a2.25 2.25 0 1 0 4.5 0a2.25 2.25 0 0 0-4.5 0M10 13.25a2.25 2.25 0 1 0 4.5 0a2.25 2.25 0 0 0-4.5 0M7 13.25v-9.75h7.5v9.75M7 6.5h7.5" stroke="#878787" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_export_pdf_icon:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M10.5 2H5a1.5 1.5 0 0 0-1.5 1.5v11A1.5 1.5 0 0 0 5 16h8a1.5 1.5 0 0 0 1.5-1.5V6zM10.5 2v4h4" stroke="#878787" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M5 13.1V9.5h1.26a1.08 1.08 0 0 1 0 2.16H5M8.33 9.5h0.81a1.8 1.8 0 0 1 0 3.6H8.33zM11.93 13.1V9.5h2.07M11.93 11.3h1.8" stroke="#878787" stroke-width="0.9" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_export_word_icon:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M10.5 2H5a1.5 1.5 0 0 0-1.5 1.5v11A1.5 1.5 0 0 0 5 16h8a1.5 1.5 0 0 0 1.5-1.5V6zM10.5 2v4h4M6 9l1.5 4.5L9 10l1.5 3.5L12 9" stroke="#878787" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_export_image_icon:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M11.83 6.39h0.01M2.5 4.83a2.33 2.33 0 0 1 2.33-2.33h9.33a2.33 2.33 0 0 1 2.33 2.33v9.33a2.33 2.33 0 0 1-2.33 2.33h-9.33a2.33 2.33 0 0 1-2.33-2.33v-9.33M2.5 12.61l3.89-3.89c0.72-0.69 1.61-0.69 2.33 0l3.89 3.89M11.06 11.06l0.78-0.78c0.72-0.69 1.61-0.69 2.33 0l2.33 2.33" stroke="#878787" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_export_md_icon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4M5.5 12V8.5L8 11l2.5-2.5V12" stroke="#878787" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_search_filter_icon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 2.5h10.35v1.41a1.29 1.29 0 0 1-0.38 0.91l-2.86 2.86v4.53l-3.88 1.29v-5.5l-2.9-3.19a1.29 1.29 0 0 1-0.34-0.87v-1.44" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_search_icon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 11.5a4.5 4.5 0 1 0 0-9 4.5 4.5 0 0 0 0 9zM10.3 10.3l3.2 3.2" stroke="black" stroke-opacity="0.6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_search_close_icon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="8" cy="8" r="6.5" fill="#999999"/><path d="M5.8 5.8l4.4 4.4M10.2 5.8l-4.4 4.4" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_edit:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 13.5h2.76l7.24-7.24a1.95 1.95 0 1 0-2.76-2.76l-7.24 7.24v2.76M9.05 4.19l2.76 2.76" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_cardMore:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="3.5" cy="8" r="1.1" fill="black"/><circle cx="8" cy="8" r="1.1" fill="black"/><circle cx="12.5" cy="8" r="1.1" fill="black"/></svg>',
  SVG_addFolder2:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5zM8 7v4M6 9h4" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_audioPlay:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5 3.6c0-.5.5-.8.9-.5l6.7 4.4c.4.2.4.8 0 1l-6.7 4.4c-.4.3-.9 0-.9-.5z" fill="black"/></svg>',
  SVG_audioPause:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 3h3v10H4zM9 3h3v10H9z" fill="black"/></svg>',
  SVG_audioPrev:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 4v8M12.5 4v8L6 8z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_audioNext:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M12.5 4v8M3.5 4v8L10 8z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_singlePage:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5v-3h3M11.5 1.5h3v3M14.5 11.5v3h-3M4.5 14.5h-3v-3M5.5 4.5h5v7h-5z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixclose:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 4l8 8M12 4l-8 8" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixmore:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="4.5" cy="9" r="1.1" fill="#666666"/><circle cx="9" cy="9" r="1.1" fill="#666666"/><circle cx="13.5" cy="9" r="1.1" fill="#666666"/></svg>',
  SVG_recordtransfer:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 1.8a1.6 1.6 0 0 1 1.6 1.6v2.2a1.6 1.6 0 0 1-3.2 0V3.4a1.6 1.6 0 0 1 1.6-1.6zM1.5 6a3 3 0 0 0 6 0M4.5 9v1.8M9.5 2.5h2A1.5 1.5 0 0 1 13 4v1.5M11.6 4.3L13 5.7l1.4-1.4M8.5 8.5h5a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1h-5a1 1 0 0 1-1-1v-4a1 1 0 0 1 1-1zM9.5 13L11 10l1.5 3M10 12.2h2" stroke="#404040" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixmoreV2:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="9" cy="4.5" r="1.1" fill="#1A1A1A"/><circle cx="9" cy="9" r="1.1" fill="#1A1A1A"/><circle cx="9" cy="13.5" r="1.1" fill="#1A1A1A"/></svg>',
  SVG_eyeshow:
    '<svg width="16" height="16" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 7S3.7 3.2 7 3.2 12.5 7 12.5 7 10.3 10.8 7 10.8 1.5 7 1.5 7zM7 8.6a1.6 1.6 0 1 0 0-3.2 1.6 1.6 0 0 0 0 3.2z" stroke="#6182B6" stroke-width="1.1" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_eyeshide:
    '<svg width="16" height="16" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 7S3.7 3.2 7 3.2 12.5 7 12.5 7 10.3 10.8 7 10.8 1.5 7 1.5 7zM7 8.6a1.6 1.6 0 1 0 0-3.2 1.6 1.6 0 0 0 0 3.2zM2.5 2.5l9 9" stroke="#6182B6" stroke-width="1.1" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_minsearch:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.2 8.7a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7zM7.8 7.8l2.7 2.7" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixTriangle:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 2.8l5.8 10.2H2.2z" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixCircle:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 13.5a5.5 5.5 0 1 0 0-11 5.5 5.5 0 0 0 0 11z" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixStar:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 11.75l-4.02 2.11l0.77-4.47l-3.25-3.17l4.49-0.65l2.01-4.07l2.01 4.07l4.49 0.65l-3.25 3.17l0.77 4.47l-4.01-2.11" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixListAdd:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.5 2.5v2.67a0.67 0.67 0 0 0 0.67 0.67h2.67M11.5 14.5h-6.67a1.33 1.33 0 0 1-1.33-1.33v-9.33a1.33 1.33 0 0 1 1.33-1.33h4.67l3.33 3.33v7.33a1.33 1.33 0 0 1-1.33 1.33M8.17 7.83l0 4M6.17 9.83l4 0" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixListMove:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 6.17l2.67-2.67l2.67 2.67m-2.67-2.67v9.33M14.5 10.17l-2.67 2.67l-2.67-2.67m2.67 2.67v-9.33" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixListCopy:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.17 6.94a1.78 1.78 0 0 1 1.78-1.78h5.78a1.78 1.78 0 0 1 1.78 1.78v5.78a1.78 1.78 0 0 1-1.78 1.78h-5.78a1.78 1.78 0 0 1-1.78-1.78l0-5.78M3.17 11.66a1.34 1.34 0 0 1-0.67-1.16v-6.67c0-0.73 0.6-1.33 1.33-1.33h6.67c0.5 0 0.77 0.26 1 0.67" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixListDelete:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 5.17l10.67 0M6.5 7.83l0 4M9.17 7.83l0 4M3.17 5.17l0.67 8a1.33 1.33 0 0 0 1.33 1.33h5.33a1.33 1.33 0 0 0 1.33-1.33l0.67-8M5.83 5.17v-2a0.67 0.67 0 0 1 0.67-0.67h2.67a0.67 0.67 0 0 1 0.67 0.67v2" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixListArrowDown:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 5.5L7 8.5 10 5.5" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixListArrowUp:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 8.5L7 5.5 10 8.5" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixSwitchPrev:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8.5 4l-3 3 3 3" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixSwitchNext:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.5 4l3 3-3 3" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixSwitchCatalog:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 3.5h8A1.5 1.5 0 0 1 13.5 5v6a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 11V5A1.5 1.5 0 0 1 4 3.5zM6.5 3.5v9M4.2 6h.6M4.2 8.5h.6" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixCopy:
    '<svg width="18" height="19" viewBox="0 0 18 19" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.61 7.69a2.07 2.07 0 0 1 2.07-2.07h6.74a2.07 2.07 0 0 1 2.07 2.07v6.74a2.07 2.07 0 0 1-2.07 2.07h-6.74a2.07 2.07 0 0 1-2.07-2.07l0-6.74M3.29 13.18a1.56 1.56 0 0 1-0.79-1.35v-7.78c0-0.86 0.7-1.56 1.56-1.56h7.78c0.58 0 0.9 0.3 1.17 0.78" stroke="#404040" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixMic:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6.24 3.55a2.05 2.05 0 0 1 2.05-2.05a2.05 2.05 0 0 1 2.05 2.05v3.42a2.05 2.05 0 0 1-2.05 2.05a2.05 2.05 0 0 1-2.05-2.05l0-3.42M3.5 6.97a4.79 4.79 0 0 0 9.58 0M5.55 14.5l5.47 0M8.29 11.76l0 2.74" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixup:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 7.5L6 5 8.5 7.5" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_fusionIconHollow:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 13.5H4.5A1.5 1.5 0 0 1 3 12V4a1.5 1.5 0 0 1 1.5-1.5h6A1.5 1.5 0 0 1 12 4v2.5M5.5 5.5h4M5.5 8h2M13 8.4l1.4 1.4-4 4-1.9.5.5-1.9z" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_fusionIcon:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 13.5H4.5A1.5 1.5 0 0 1 3 12V4a1.5 1.5 0 0 1 1.5-1.5h6A1.5 1.5 0 0 1 12 4v2.5M5.5 5.5h4M5.5 8h2M13 8.4l1.4 1.4-4 4-1.9.5.5-1.9z" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_fusionIcon_SM:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 12H4a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 4 2h5a1.5 1.5 0 0 1 1.5 1.5v2M5 5h3M5 7.5h1.5M11.3 7.2l1.2 1.2-3.6 3.6-1.6.4.4-1.6z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportPDF:
    '<svg width="16" height="17" viewBox="0 0 16 17" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4M5 9l1.2-3L7.4 9M5.4 8h1.6M9.5 8.5h1.5M5 11.5h2M9 12.8l1-1.3 1.2 1.3z" stroke="#666666" stroke-width="1.1" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportDOC:
    '<svg width="16" height="17" viewBox="0 0 16 17" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4M5.3 8l1.2 4L8 9l1.5 3 1.2-4" stroke="#666666" stroke-width="1.1" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportIMG:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 3.5h8A1.5 1.5 0 0 1 13.5 5v6a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 11V5A1.5 1.5 0 0 1 4 3.5zM2.8 11.5l3.2-3 2.2 2 1.6-1.4 3.4 3M10.3 7.2a.8.8 0 1 0 0-1.6.8.8 0 0 0 0 1.6z" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportMP3:
    '<svg width="16" height="17" viewBox="0 0 16 17" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7.5 12V3.5l5 1.5v2.5l-5-1.5M5.5 14a2 2 0 1 0 0-4 2 2 0 0 0 0 4z" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_microphoneIcon:
    '<svg width="14" height="15" viewBox="0 0 14 15" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 2a2 2 0 0 1 2 2v3a2 2 0 0 1-4 0V4a2 2 0 0 1 2-2zM3.5 7a3.5 3.5 0 0 0 7 0M7 10.5v2.5M5 13h4" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixToolsArrowLeft:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 3.5L7 6 4.5 8.5" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixToolsArrowSearch:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 10a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM9 9l3 3" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixToolsArrowShortcut:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 5.5a1 1 0 0 1 1-1h8a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1h-8a1 1 0 0 1-1-1l0-4M4.5 6.5l0 0.01M6.5 6.5l0 0.01M8.5 6.5l0 0.01M10.5 6.5l0 0.01M4.5 8.5l0 0.01M10.5 8.5l0 0.01M6.5 8.5l2 0.01" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixToolsRecordTransfer:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.5 1.8a1.6 1.6 0 0 1 1.6 1.6v2.2a1.6 1.6 0 0 1-3.2 0V3.4a1.6 1.6 0 0 1 1.6-1.6zM1.5 6a3 3 0 0 0 6 0M4.5 9v1.8M9.5 2.5h2A1.5 1.5 0 0 1 13 4v1.5M11.6 4.3L13 5.7l1.4-1.4M8.5 8.5h5a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1h-5a1 1 0 0 1-1-1v-4a1 1 0 0 1 1-1zM9.5 13L11 10l1.5 3M10 12.2h2" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_newTag:
    '<svg width="29" height="12" viewBox="0 0 29 12" fill="none" xmlns="http://www.w3.org/2000/svg"><rect width="29" height="12" rx="6" fill="#DCE7FD"/><path d="M6 8.6V3.4l3.7 5.2V3.4M11.9 6.7h3.1c0-1-.6-1.6-1.5-1.6s-1.6.7-1.6 1.8.7 1.7 1.6 1.7c.6 0 1.1-.2 1.4-.6M16.9 5.2l1.1 3.3 1.3-3.1 1.3 3.1 1.1-3.3" stroke="#1F3A72" stroke-width="1" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixHint:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 8.5h0.67m5.33-6v0.67m5.33 5.33h0.67m-10.27-4.27l0.47 0.47m8.07-0.47l-0.47 0.47M6.5 11.17a3.33 3.33 0 1 1 4 0a2.33 2.33 0 0 0-0.67 2a1.33 1.33 0 0 1-2.67 0a2.33 2.33 0 0 0-0.67-2M6.97 11.83l3.07 0" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_newRich:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 1.5h7A2.5 2.5 0 0 1 13.5 4v8a2.5 2.5 0 0 1-2.5 2.5H4A2.5 2.5 0 0 1 1.5 12V4A2.5 2.5 0 0 1 4 1.5z" fill="#7EA89B"/><path d="M4 4.5h4M6 4.5V8M10 5h1.5M4 11h3" stroke="white" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><circle cx="12" cy="12" r="3.6" fill="white"/><circle cx="12" cy="12" r="2.9" fill="#7EA89B"/><path d="M12 10.6v2.8M10.6 12h2.8" stroke="white" stroke-width="1" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_refresh:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M13 6.3A5.3 5.3 0 1 0 13.3 8.8M13.3 3.5v3h-3" stroke="currentColor" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_vireduvu:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 3.88a1.38 1.38 0 0 1 1.38-1.37h8.25a1.38 1.38 0 0 1 1.38 1.38v8.25a1.38 1.38 0 0 1-1.37 1.38h-8.25a1.38 1.38 0 0 1-1.37-1.37l0-8.25M8 2.5l0 11" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_articleLayoutRegular:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.83 16.5l11.67-11.67l-2.33-2.33l-11.67 11.67l2.33 2.33M11.83 4.83l2.33 2.33M7.17 2.5a1.56 1.56 0 0 0 1.56 1.56a1.56 1.56 0 0 0-1.56 1.56a1.56 1.56 0 0 0-1.56-1.56a1.56 1.56 0 0 0 1.56-1.56M14.94 10.28a1.56 1.56 0 0 0 1.56 1.56a1.56 1.56 0 0 0-1.56 1.56a1.56 1.56 0 0 0-1.56-1.56a1.56 1.56 0 0 0 1.56-1.56" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixRegular:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 3.5l11 0M2.5 7.63l6.88 0M2.5 11.75l9.63 0" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixSwitchLanguage:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.74 4.68c0 2.86-1.45 4.29-3.24 4.29M2.5 4.68h4.53M3.15 6.38c0 1.39 1.46 2.53 3.88 2.59M7.68 13.5l2.59-5.82l2.59 5.82M12.27 12.21h-4.01M4.24 2.5l0.51 0.38" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixAppendNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.5 2.5v2.67a0.67 0.67 0 0 0 0.67 0.67h2.67M11.5 14.5h-6.67a1.33 1.33 0 0 1-1.33-1.33v-9.33a1.33 1.33 0 0 1 1.33-1.33h4.67l3.33 3.33v7.33a1.33 1.33 0 0 1-1.33 1.33M6.17 10.5h4M8.5 12.17l1.67-1.67l-1.67-1.67" stroke="#6182B6" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_like:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.09 7.03v5.18a0.65 0.65 0 0 1-0.65 0.65h-1.29a0.65 0.65 0 0 1-0.65-0.65v-4.53a0.65 0.65 0 0 1 0.65-0.65h1.94a2.59 2.59 0 0 0 2.59-2.59v-0.65a1.29 1.29 0 0 1 2.59 0v3.24h1.94a1.29 1.29 0 0 1 1.29 1.29l-0.65 3.24a1.29 1.94 0 0 1-1.29 1.29h-4.53a1.94 1.94 0 0 1-1.94-1.94" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_liked:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8.53 2a2.05 2.05 0 0 1 2.05 1.93l0 0.12v2.74h1.37a2.05 2.05 0 0 1 2.04 1.81l0.01 0.12l0 0.12l-0.01 0.13l-0.69 3.44c-0.26 1.11-1.03 1.91-1.92 1.9l-0.11-0.01h-5.47a0.68 0.68 0 0 1-0.68-0.6l0-0.08l0-6.52a0.68 0.68 0 0 1 0.34-0.59a2.05 2.05 0 0 0 1.02-1.64l0-0.14v-0.68a2.05 2.05 0 0 1 2.05-2.05zM3.05 6.79a0.68 0.68 0 0 1 0.68 0.6l0 0.08v6.16a0.68 0.68 0 0 1-0.6 0.68l-0.08 0h-0.68a1.37 1.37 0 0 1-1.37-1.27l0-0.1v-4.79a1.37 1.37 0 0 1 1.27-1.37l0.1 0h0.68z" fill="#6090DD"/></svg>',
  SVG_dislike:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.09 8.32v-5.18a0.65 0.65 0 0 0-0.65-0.65h-1.29a0.65 0.65 0 0 0-0.65 0.65v4.53a0.65 0.65 0 0 0 0.65 0.65h1.94a2.59 2.59 0 0 1 2.59 2.59v0.65a1.29 1.29 0 0 0 2.59 0v-3.24h1.94a1.29 1.29 0 0 0 1.29-1.29l-0.65-3.24a1.29 1.94 0 0 0-1.29-1.29h-4.53a1.94 1.94 0 0 0-1.94 1.94" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_disliked:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8.53 14.33a2.05 2.05 0 0 0 2.05-1.93l0-0.12v-2.74h1.37a2.05 2.05 0 0 0 2.04-1.81l0.01-0.12l0-0.12l-0.01-0.13l-0.69-3.44c-0.26-1.11-1.03-1.91-1.92-1.9l-0.11 0.01h-5.47a0.68 0.68 0 0 0-0.68 0.6l0 0.08l0 6.52a0.68 0.68 0 0 0 0.34 0.59a2.05 2.05 0 0 1 1.02 1.64l0 0.14v0.68a2.05 2.05 0 0 0 2.05 2.05zM3.05 9.54a0.68 0.68 0 0 0 0.68-0.6l0-0.08v-6.16a0.68 0.68 0 0 0-0.6-0.68l-0.08 0h-0.68a1.37 1.37 0 0 0-1.37 1.27l0 0.1v4.79a1.37 1.37 0 0 0 1.27 1.36l0.1 0h0.68z" fill="#6090DD"/></svg>',
  SVG_mixClose:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 14.2A6.2 6.2 0 1 0 8 1.8a6.2 6.2 0 0 0 0 12.4zM5.8 5.8l4.4 4.4M10.2 5.8l-4.4 4.4" stroke="#666666" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_emptySummary:
    '<svg width="64" height="64" viewBox="0 0 64 64" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M36 52.5H17.5a3 3 0 0 1-3-3v-35a3 3 0 0 1 3-3h29a3 3 0 0 1 3 3v17M22 21.5h20M22 29.5h14M22 37.5h9" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><path d="M49 36.5l4 4-13 13-5.5 1.5 1.5-5.5z" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixAppendNote2:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.66 1.5v2.74a0.68 0.68 0 0 0 0.68 0.68h2.74M8.66 13.82h-3.79c-0.76 0-1.37-0.61-1.37-1.37v-9.58c0-0.76 0.61-1.37 1.37-1.37h4.79l3.42 3.42l0 2.74M6.24 5.61l0.68 0M6.24 8.34l4.11 0M6.24 11.08h2.42M11.03 12.45h4.11M13.08 10.39v4.11" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mixReSum:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M13.17 7.33a5.4 5.4 0 0 0-10.33-1.33m-0.33-2.67v2.67h2.67M2.5 8.67a5.4 5.4 0 0 0 10.33 1.33m0.33 2.67v-2.67h-2.67" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveUpload:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 10.5v-8M5 5.5l3-3 3 3M2.5 10.5V12A1.5 1.5 0 0 0 4 13.5h8a1.5 1.5 0 0 0 1.5-1.5v-1.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveDownload:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 2.5v8M5 7.5l3 3 3-3M2.5 10.5V12A1.5 1.5 0 0 0 4 13.5h8a1.5 1.5 0 0 0 1.5-1.5v-1.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveTransfer:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.5 13V3L2.8 5.7M10.5 3v10l2.7-2.7" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveFolder:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveNewFolder:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5zM8 7v4M6 9h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveMove:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5zM5.5 9h5M8.8 7.2L10.5 9l-1.7 1.8" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveRename:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M11 2.5L13.5 5l-7.7 7.7-3.3.8.8-3.3zM9.5 4L12 6.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveDelete:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 4.5h11M6 4.5v-2h4v2M4 4.5l.5 7.6c0 .8.7 1.4 1.5 1.4h4c.8 0 1.5-.6 1.5-1.4l.5-7.6M6.7 7.5l.2 3M9.3 7.5l-.2 3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveClean:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 2v4.5M4 6.5h8l.5 2.5h-9zM3.5 9l-1 4.5h11l-1-4.5M6 11.5v2M10 11.5v2" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveRetry:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.7 7a5.4 5.4 0 0 1 10-1.6M13 2.5v3h-3M13.3 9a5.4 5.4 0 0 1-10 1.6M3 13.5v-3h3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveArrow:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 3v10M4 9l4 4 4-4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveAlert:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 14a6 6 0 1 0 0-12 6 6 0 0 0 0 12zM8 4.8v3.7M8 10.8v.2" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveDone:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 14a6 6 0 1 0 0-12 6 6 0 0 0 0 12zM5.5 8.2l1.8 1.8 3.2-3.7" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportDone:
    '<svg width="24" height="24" viewBox="0 0 24 24" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M12 22a10 10 0 1 0 0-20 10 10 0 0 0 0 20zM7.5 12.3l3 3 6-6.3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportFailed:
    '<svg width="24" height="24" viewBox="0 0 24 24" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M12 22a10 10 0 1 0 0-20 10 10 0 0 0 0 20zM8.5 8.5l7 7M15.5 8.5l-7 7" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportBack:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M13.5 8h-11M6.5 4l-4 4 4 4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveCloud:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.7 12.5h6.6a2.7 2.7 0 0 0 .6-5.33A4 4 0 0 0 4.2 7.6a2.5 2.5 0 0 0 .5 4.9z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveOffline:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.7 12.5h6.6a2.7 2.7 0 0 0 .6-5.33A4 4 0 0 0 4.2 7.6a2.5 2.5 0 0 0 .5 4.9zM3 2.5l10.5 11.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveImage:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5zM2.7 11.5L6 8.2l2.5 2.3 1.7-1.5 3.1 2.8M10.1 5.8h.2" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveText:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4M5.7 8.5h4.6M5.7 11.2h3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveWord:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4M5.3 8l1.2 4L8 8.7 9.5 12l1.2-4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveExcel:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4M6 8l4 4M10 8l-4 4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_drivePpt:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4M6.5 12.2V7.5h1.9a1.4 1.4 0 0 1 0 2.8H6.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_drivePdf:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4M5.3 12c1.5-.9 2.5-2.7 2.6-4.7.3 1.9 1.3 3.1 2.9 3.6-1.9-.2-3.8.1-5.5 1.1z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_driveBook:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 4.2C6.8 3.2 4.8 2.9 2 3v9.5c2.8-.1 4.8.2 6 1.2 1.2-1 3.2-1.3 6-1.2V3c-2.8-.1-4.8.2-6 1.2v9.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_shelfBooks:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 2.5h3v11h-3zM5.5 4.5h3v9h-3zM9.3 4.4l2.6-.7 2.4 9.2-2.6.7z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_shelfOffice:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 5h9A1.5 1.5 0 0 1 14 6.5V12a1.5 1.5 0 0 1-1.5 1.5h-9A1.5 1.5 0 0 1 2 12V6.5A1.5 1.5 0 0 1 3.5 5zM5.5 5V3.5a1 1 0 0 1 1-1h3a1 1 0 0 1 1 1V5M2 9h12" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_shelfFlag:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 14V2.5h8L10 5.5l2 3H4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_shelfSelect:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5zM5.5 8.2l1.8 1.8 3.2-3.7" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_shelfGrid:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 2.5h4v4h-4zM9.5 2.5h4v4h-4zM2.5 9.5h4v4h-4zM9.5 9.5h4v4h-4z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_shelfList:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 4h7.5M6 8h7.5M6 12h7.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/><circle cx="3" cy="4" r="0.9" fill="black"/><circle cx="3" cy="8" r="0.9" fill="black"/><circle cx="3" cy="12" r="0.9" fill="black"/></svg>',
  SVG_shelfCloudDown:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.7 11.5a2.5 2.5 0 0 1-.5-4.9 4 4 0 0 1 7.7-.43 2.7 2.7 0 0 1-.6 5.330M8 8v5.5M6.2 11.8L8 13.6l1.8-1.8" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_shelfMore:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="3.5" cy="8" r="1" fill="black"/><circle cx="8" cy="8" r="1" fill="black"/><circle cx="12.5" cy="8" r="1" fill="black"/></svg>',
  SVG_shelfClose:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 4l8 8M12 4l-8 8" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportCloud:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M15.52 15.01a2.98 2.98 0 0 0 0-5.97h-0.85a4.26 3.84 0 0 0-9.37-1.7a3.92 3.75 0 0 0-1.79 7.16M9.55 10.74l0 7.67M6.99 15.86l2.56 2.56l2.56-2.56" stroke="#2256A7" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_exportLocal:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><mask id="export_local_corner" style="mask-type:alpha"><path d="M0 0h20v20h-9V9H0z" fill="black"/></mask><g mask="url(#export_local_corner)"><path d="M5 3.5h10A1.5 1.5 0 0 1 16.5 5v10a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V5A1.5 1.5 0 0 1 5 3.5z" stroke="#2256A7" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></g><path d="M12.5 7.5l-8 8M4.5 10.5v5h5" stroke="#2256A7" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_radio:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M10 17.5a7.5 7.5 0 1 0 0-15 7.5 7.5 0 0 0 0 15z" stroke="#999999" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_radio_checked:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><circle cx="10" cy="10" r="8" fill="#6182B6"/><path d="M6.3 10.2l2.6 2.6 4.8-5.4" stroke="white" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_notePickerCheckbox:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5 2.25h8A2.75 2.75 0 0 1 15.75 5v8A2.75 2.75 0 0 1 13 15.75H5A2.75 2.75 0 0 1 2.25 13V5A2.75 2.75 0 0 1 5 2.25z" stroke="#A5A5A5" stroke-width="1.5"/></svg>',
  SVG_notePickerCheckboxChecked:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4.75 1.25h10.5a3.5 3.5 0 0 1 3.5 3.5v10.5a3.5 3.5 0 0 1-3.5 3.5H4.75a3.5 3.5 0 0 1-3.5-3.5V4.75a3.5 3.5 0 0 1 3.5-3.5z" fill="#6090DD"/><path d="M6.2 10.2l2.6 2.6 5-5.6" stroke="white" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_notePickerCheckboxDisabled:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5 2.25h8A2.75 2.75 0 0 1 15.75 5v8A2.75 2.75 0 0 1 13 15.75H5A2.75 2.75 0 0 1 2.25 13V5A2.75 2.75 0 0 1 5 2.25z" fill="#F5F5F5" stroke="#D5D5D5" stroke-width="1.5"/></svg>',
  SVG_notePickerCheckboxCheckedDisabled:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><g opacity="0.5"><path d="M4.75 1.25h10.5a3.5 3.5 0 0 1 3.5 3.5v10.5a3.5 3.5 0 0 1-3.5 3.5H4.75a3.5 3.5 0 0 1-3.5-3.5V4.75a3.5 3.5 0 0 1 3.5-3.5z" fill="#6090DD"/><path d="M6.2 10.2l2.6 2.6 5-5.6" stroke="white" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round"/></g></svg>',
  SVG_goto_arrow:
    '<svg width="12" height="12" viewBox="0 0 12 12" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3 3.5L5.5 6 3 8.5M6.5 3.5L9 6 6.5 8.5" stroke="currentColor" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_updateNewVersion:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 8.5a6 6 0 1 0 12 0a6 6 0 0 0-12 0M8.5 5.83l-2.67 2.67M8.5 5.83v5.33M11.17 8.5l-2.67-2.67" stroke="#3E68AA" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraNote:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 3.83a1.33 1.33 0 0 1 1.33-1.33h6.67a1.33 1.33 0 0 1 1.33 1.33v9.33a1.33 1.33 0 0 1-1.33 1.33h-6.67a1.33 1.33 0 0 1-1.33-1.33l0-9.33M6.17 5.17l4 0M6.17 7.83l4 0M6.17 10.5l2.67 0" stroke="#5650A8" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_aiFile:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.5 2.5v2.67a0.67 0.67 0 0 0 0.67 0.67h2.67M8.17 14.5h-3.33a1.33 1.33 0 0 1-1.33-1.33v-9.33a1.33 1.33 0 0 1 1.33-1.33h4.67l3.33 3.33v2.33M6.17 6.5h0.67M6.17 9.17h4M6.17 11.83h2M12.83 15.5a3.17 3.17 0 0 1 2.33-2.33a3.17 3.17 0 0 1-2.33-2.33a3.17 3.17 0 0 1-2.33 2.33a3.17 3.17 0 0 1 2.33 2.33" stroke="#5650A8" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_export_mentra:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M10.13 2.5v2.95a0.74 0.74 0 0 0 0.74 0.74h2.95M8.29 15.76h-3.32a1.47 1.47 0 0 1-1.47-1.47v-10.32a1.47 1.47 0 0 1 1.47-1.47h5.16l3.68 3.68v3.68m-3.68 4.42h5.16m-2.21-2.21l2.21 2.21l-2.21 2.21" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraMessageCopy:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.17 6.94a1.78 1.78 0 0 1 1.78-1.78h5.78a1.78 1.78 0 0 1 1.78 1.78v5.78a1.78 1.78 0 0 1-1.78 1.78h-5.78a1.78 1.78 0 0 1-1.78-1.78l0-5.78M3.17 11.66a1.34 1.34 0 0 1-0.67-1.16v-6.67c0-0.73 0.6-1.33 1.33-1.33h6.67c0.5 0 0.77 0.26 1 0.67" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraMessageCheck:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3 8.5l3.5 3.5L13 4.5" stroke="#6090DD" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraMessageExport:
    '<svg width="14" height="14" viewBox="6 6 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M14.4 7.5a.6.6 0 0 1 1.2 0v8.55l2.48-2.47a.6.6 0 0 1 .84.84l-3.5 3.5a.6.6 0 0 1-.84 0l-3.5-3.5a.6.6 0 0 1 .84-.84l2.48 2.47zM7.5 17.4a.6.6 0 0 1 .6.6v2.5c0 .78.62 1.4 1.4 1.4h11c.78 0 1.4-.62 1.4-1.4V18a.6.6 0 0 1 1.2 0v2.5a2.6 2.6 0 0 1-2.6 2.6h-11a2.6 2.6 0 0 1-2.6-2.6V18a.6.6 0 0 1 .6-.6z" fill="currentColor" fill-rule="evenodd" clip-rule="evenodd"/></svg>',
  SVG_mentraDialogClose:
    '<svg width="14" height="14" viewBox="0 0 14 14" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3.5 3.5l7 7M10.5 3.5l-7 7" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraDialogStar:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M8 1.8c.5 3.6 2.6 5.7 6.2 6.2-3.6.5-5.7 2.6-6.2 6.2-.5-3.6-2.6-5.7-6.2-6.2 3.6-.5 5.7-2.6 6.2-6.2z" fill="#5650A8"/></svg>',
  SVG_mentraFeedbackHeaderIcon:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M15 3.5a2.5 2.5 0 0 1 2.5 2.5v6.67a2.5 2.5 0 0 1-2.5 2.5h-4.17l-4.17 2.5v-2.5h-1.67a2.5 2.5 0 0 1-2.5-2.5v-6.67a2.5 2.5 0 0 1 2.5-2.5h10M10 6.83v2.5M10 11.83v0.01" stroke="#5650A8" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraFeedbackFlower:
    '<svg width="48" height="48" viewBox="0 0 48 48" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M18.74 24a4.95 4.95 0 1 0 9.9 0a4.95 4.95 0 1 0-9.9 0M23.69 7.5a4.95 4.95 0 0 1 4.95 4.95c0 0.93-0.43 2.38-1.28 4.36l-1.19 2.24l2.9-3.12c0.82-0.99 1.52-1.65 2.1-1.99a4.9 4.9 0 0 1 6.72 1.81a4.97 4.97 0 0 1-1.8 6.76c-0.62 0.36-1.63 0.65-3.05 0.88l-4.4 0.6l3.96 0.54c1.65 0.24 2.8 0.56 3.48 0.95a4.97 4.97 0 0 1 1.8 6.76a4.9 4.9 0 0 1-6.72 1.81c-0.57-0.33-1.27-1-2.1-1.99l-2.9-3.12l1.19 2.24c0.85 1.98 1.28 3.43 1.28 4.36a4.95 4.95 0 0 1-9.9 0c0-0.93 0.43-2.38 1.28-4.36l1.19-2.24l-2.9 3.12c-0.82 0.99-1.52 1.65-2.1 1.99a4.9 4.9 0 0 1-6.72-1.81a4.97 4.97 0 0 1 1.8-6.76c0.62-0.36 1.63-0.65 3.05-0.88l4.4-0.6l-3.96-0.54c-1.65-0.24-2.8-0.56-3.48-0.95a4.97 4.97 0 0 1-1.8-6.76a4.9 4.9 0 0 1 6.72-1.81c0.57 0.33 1.27 1 2.1 1.99l2.9 3.13c-1.65-3.78-2.47-5.98-2.47-6.6a4.95 4.95 0 0 1 4.95-4.95" stroke="#5650A8" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraItemOne:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M2.5 7.5a0.83 0.83 0 0 1 0.83-0.83h13.33a0.83 0.83 0 0 1 0.83 0.83v1.67a0.83 0.83 0 0 1-0.83 0.83h-13.33a0.83 0.83 0 0 1-0.83-0.83l0-1.67M10 6.67l0 10.83M15.83 10v5.83a1.67 1.67 0 0 1-1.67 1.67h-8.33a1.67 1.67 0 0 1-1.67-1.67v-5.83M6.25 6.67a2.08 2.08 0 0 1 0-4.17a4 6.67 0 0 1 3.75 4.17a4 6.67 0 0 1 3.75-4.17a2.08 2.08 0 0 1 0 4.17" stroke="#5650A8" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraItemTwo:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M5.33 3.5h9.17a1.67 1.67 0 0 1 1.67 1.67v10a1.67 1.67 0 0 1-1.67 1.67h-9.17a0.83 0.83 0 0 1-0.83-0.83v-11.67a0.83 0.83 0 0 1 0.83-0.83m2.5 0v15M11.17 6.83l1.67 0M11.17 10.17l1.67 0" stroke="#5650A8" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraItemThree:
    '<svg width="20" height="20" viewBox="0 0 20 20" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9.5 2.5h8.33v6.67h-2.5l-3.33 1.67v-1.67h-2.5l0-6.67M12.83 13.33v3.33a0.83 0.83 0 0 1-0.83 0.83h-6.67a0.83 0.83 0 0 1-0.83-0.83v-11.67a0.83 0.83 0 0 1 0.83-0.83h1.67M8.67 15v0.01" stroke="#5650A8" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraChatInputAdd:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 3.5v11M3.5 9h11" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_previewZoomIn:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 11.5a4.5 4.5 0 1 0 0-9 4.5 4.5 0 0 0 0 9zM10.3 10.3l3.2 3.2M7 5v4M5 7h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_previewZoomOut:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M7 11.5a4.5 4.5 0 1 0 0-9 4.5 4.5 0 0 0 0 9zM10.3 10.3l3.2 3.2M5 7h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_previewRotate:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M13.3 9.5a5.5 5.5 0 1 1-1.5-5.3L13.5 6M13.5 2.5V6H10" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_previewStrip:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3 2.5h10v6H3zM2.5 11h2.5v2.5H2.500zM6.7 11h2.600v2.5H6.700zM11 11h2.5v2.5H11z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_stationNotebook:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M4 1.5h8A1.5 1.5 0 0 1 13.5 3v10a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 13V3A1.5 1.5 0 0 1 4 1.5zM5 1.5v13M7.3 6.5c.7-1 1.3.7 2 0s1.2.3 1.9-.3" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_stationPhone:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 1.5h4A1.5 1.5 0 0 1 11.5 3v10a1.5 1.5 0 0 1-1.5 1.5H6A1.5 1.5 0 0 1 4.5 13V3A1.5 1.5 0 0 1 6 1.5zM7.3 12.2h1.4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_stationComputer:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M3 3h10a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1H3a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM5.5 13.5h5M8 11v2.5" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_stationChats:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M10.8 5.5C10.4 3.8 8.6 2.5 6.3 2.5 3.7 2.5 1.5 4.2 1.5 6.4c0 1.2.6 2.2 1.6 2.9l-.4 1.6 1.9-.9M10.5 6.5c2.2 0 4 1.4 4 3.2 0 1-.5 1.8-1.3 2.4l.3 1.4-1.6-.8-1.4.2c-2.2 0-4-1.4-4-3.2s1.8-3.2 4-3.2z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_stationLink:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6.5 9.5l3-3M7.3 4.4l1-1a3 3 0 0 1 4.3 4.3l-1 1M8.7 11.6l-1 1a3 3 0 0 1-4.3-4.3l1-1" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_stationMusic:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M6 12V3.5l7-1.5v8.500M6 12a1.8 1.8 0 1 1-3.6 0A1.8 1.8 0 0 1 6 12zM13 10.500a1.8 1.8 0 1 1-3.6 0 1.8 1.8 0 0 1 3.6 0z" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_stationFile:
    '<svg width="16" height="16" viewBox="0 0 16 16" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
  SVG_mentraChatInputAttachment:
    '<svg width="18" height="18" viewBox="0 0 18 18" fill="none" xmlns="http://www.w3.org/2000/svg"><path d="M10.85 4.82l-5.03 5.03a1.16 1.16 0 0 0 2.32 2.32l5.03-5.03a2.32 2.32 0 0 0-4.65-4.65l-5.03 5.03a3.48 3.48 0 0 0 6.97 6.97l5.03-5.03" stroke="black" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"/></svg>',
} as const
