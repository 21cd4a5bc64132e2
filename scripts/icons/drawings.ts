/** Every icon of the pages, in the order of the table. */
import { dot, type Drawing, face, full, group, icon, letters, line, scaled, set, type Square } from './pen.ts'

const IDLE = '#999999'
const PALE = '#CDCDCD'
const GREY = '#666666'
const EXPORT = '#878787'
const CHOSEN = '#6090DD'
const TOOL = '#6182B6'
const MARK = '#4F7EBE'
const DEEP = '#2256A7'
const ICE = '#CCE0FF'
const LINK = '#3E68AA'
const MENTRA = '#5650A8'
const SEAL = '#B2392B'

const S14: Square = [0, 0, 14]
const S16: Square = [0, 0, 16]
const S18: Square = [0, 0, 18]
const S20: Square = [0, 0, 20]
const MIDDLE: Square = [4, 4, 20] // of a canvas of 28

const FOLDER_14 =
  'M1.5 4A1.5 1.5 0 0 1 3 2.5h2.2c.4 0 .7.1 1 .4l.8.8H11A1.5 1.5 0 0 1 12.5 5.2V10a1.5 1.5 0 0 1-1.5 1.5H3A1.5 1.5 0 0 1 1.5 10z'
const FOLDER_16 =
  'M1.5 4.5A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v5.5A1.5 1.5 0 0 1 13 13H3a1.5 1.5 0 0 1-1.5-1.5z'
const FOLDER_18 =
  'M2.5 5.5A1.5 1.5 0 0 1 4 4h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 15.5 7v5.5A1.5 1.5 0 0 1 14 14H4a1.5 1.5 0 0 1-1.5-1.5z'
const OPEN_FOLDER_16 =
  'M7 13H3a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 3 3h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 14.5 6v.5'
const SMALL_PENCIL = 'M13 8.4l1.4 1.4-4 4-1.9.5.5-1.9z'
const FRAME_16 = 'M4 3.5h8A1.5 1.5 0 0 1 13.5 5v6a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 11V5A1.5 1.5 0 0 1 4 3.5z'
const CLOUD_16 = 'M4.7 12.5h6.6a2.7 2.7 0 0 0 .6-5.33A4 4 0 0 0 4.2 7.6a2.5 2.5 0 0 0 .5 4.9z'
const CLOUD_TICK = 'M6.3 9.5l1.3 1.2 2.2-2.4'
const CLOUD_14 = 'M4.2 11h5.6a2.3 2.3 0 0 0 .5-4.55A3.4 3.4 0 0 0 3.8 6.8 2.1 2.1 0 0 0 4.2 11z'
const PAGE_16 = 'M9 1.5H4.5A1.5 1.5 0 0 0 3 3v10a1.5 1.5 0 0 0 1.5 1.5h7A1.5 1.5 0 0 0 13 13V5.5zM9 1.5v4h4'
const PAGE_18 = 'M10.5 2H5a1.5 1.5 0 0 0-1.5 1.5v11A1.5 1.5 0 0 0 5 16h8a1.5 1.5 0 0 0 1.5-1.5V6zM10.5 2v4h4'
const TWO_BY_TWO_14 =
  'M2.5 2h2.4a.5.5 0 0 1 .5.5v2.4a.5.5 0 0 1-.5.5H2.5a.5.5 0 0 1-.5-.5V2.5a.5.5 0 0 1 .5-.5zM9.1 2h2.4a.5.5 0 0 1 .5.5v2.4a.5.5 0 0 1-.5.5H9.1a.5.5 0 0 1-.5-.5V2.5a.5.5 0 0 1 .5-.5zM2.5 8.6h2.4a.5.5 0 0 1 .5.5v2.4a.5.5 0 0 1-.5.5H2.5a.5.5 0 0 1-.5-.5V9.1a.5.5 0 0 1 .5-.5zM9.1 8.6h2.4a.5.5 0 0 1 .5.5v2.4a.5.5 0 0 1-.5.5H9.1a.5.5 0 0 1-.5-.5V9.1a.5.5 0 0 1 .5-.5z'

const RECORD_16 =
  'M3 3.5h10A1.5 1.5 0 0 1 14.5 5v6a1.5 1.5 0 0 1-1.5 1.5H3A1.5 1.5 0 0 1 1.5 11V5A1.5 1.5 0 0 1 3 3.5zM5.2 8.7a1.2 1.2 0 1 0 0-2.4 1.2 1.2 0 0 0 0 2.4zM10.8 8.7a1.2 1.2 0 1 0 0-2.4 1.2 1.2 0 0 0 0 2.4zM6.4 7.5h3.2M5 12.5l.9-1.5h4.2l.9 1.5'
const COMPLEX_16 = 'M11.2 2.6l2.2 2.2-5.6 5.6-2.9.7.7-2.9zM2.5 13.5c1.2-.9 2.2.7 3.4 0s2.2.7 3.4 0 2.2.7 3.4 0'
const RICH_16 =
  'M4.5 2.5h7A1.5 1.5 0 0 1 13 4v8a1.5 1.5 0 0 1-1.5 1.5h-7A1.5 1.5 0 0 1 3 12V4a1.5 1.5 0 0 1 1.5-1.5zM6 5.5h4M8 5.5v5'
const MIND_16 =
  'M1.5 6.5h3v3h-3zM4.5 8h7M11 3.5H9.5c-1.6 0-1.4 4.5-3 4.5 1.6 0 1.4 4.5 3 4.5H11M11.5 2.5h3v2h-3zM11.5 7h3v2h-3zM11.5 11.5h3v2h-3z'
const FUSION_16 = `M7 13.5H4.5A1.5 1.5 0 0 1 3 12V4a1.5 1.5 0 0 1 1.5-1.5h6A1.5 1.5 0 0 1 12 4v2.5M5.5 5.5h4M5.5 8h2${SMALL_PENCIL}`

const CALENDAR_18 =
  'M4.5 3.5h9A1.5 1.5 0 0 1 15 5v8.5a1.5 1.5 0 0 1-1.5 1.5h-9A1.5 1.5 0 0 1 3 13.5V5a1.5 1.5 0 0 1 1.5-1.5zM3 7h12M6.5 2v3M11.5 2v3'
const NUT_18 = 'M13.5 9.5l2.9 1.7v3.3l-2.9 1.7-2.9-1.7v-3.3z'
const CALENDAR_20 =
  'M5 4.5h10A1.5 1.5 0 0 1 16.5 6v9a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V6A1.5 1.5 0 0 1 5 4.5z'
const TASKS_16 = 'M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5z'
const TASK_ROWS_16 = 'M5 6h.5M7.5 6H11M5 10h.5M7.5 10H11'
const EYE_14 =
  'M1.5 7S3.7 3.2 7 3.2 12.5 7 12.5 7 10.3 10.8 7 10.8 1.5 7 1.5 7zM7 8.6a1.6 1.6 0 1 0 0-3.2 1.6 1.6 0 0 0 0 3.2z'
const PEN_OVER_EYE =
  'M11 1.5l1.5 1.5L8 7.5l-2 .5.5-2zM1.5 11S4 7.5 8 7.5s6.5 3.5 6.5 3.5-2.5 3.5-6.5 3.5S1.5 11 1.5 11z'
const CHAIN_16 =
  'M6.7 9.3a2.6 2.6 0 0 0 3.7 0l2.3-2.3A2.6 2.6 0 0 0 9 3.3l-.6.6M9.3 6.7a2.6 2.6 0 0 0-3.7 0L3.3 9A2.6 2.6 0 0 0 7 12.7l.6-.6'
const BELL_16 = 'M4.5 11V7a3.5 3.5 0 0 1 7 0v4l1 1.5h-9zM6.8 14.2c.7.4 1.7.4 2.4 0M8 2v1.5'
const DISC_TICK = [dot(MARK, 8, 8, 6.5), line('white', 'M5.2 8.2l2 2 3.6-4')]
const TURN_18 = 'M14.3 7A5.8 5.8 0 1 0 14.8 9.6M14.8 3.8v3.4h-3.4'
const SPEECH_TO_TEXT_16 =
  'M4.5 1.8a1.6 1.6 0 0 1 1.6 1.6v2.2a1.6 1.6 0 0 1-3.2 0V3.4a1.6 1.6 0 0 1 1.6-1.6zM1.5 6a3 3 0 0 0 6 0M4.5 9v1.8M9.5 2.5h2A1.5 1.5 0 0 1 13 4v1.5M11.6 4.3L13 5.7l1.4-1.4M8.5 8.5h5a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1h-5a1 1 0 0 1-1-1v-4a1 1 0 0 1 1-1zM9.5 13L11 10l1.5 3M10 12.2h2'
const SPEECH_TO_TEXT_28 =
  'M9.5 6.5A2 2 0 0 1 11.5 8.5v2.5a2 2 0 0 1-4 0V8.5a2 2 0 0 1 2-2zM6 11.5a3.5 3.5 0 0 0 7 0M9.5 15v2.5M15.5 7.5h2.5A1.5 1.5 0 0 1 19.5 9v2.5M17.5 9.8l2 2 2-2M14.5 14.5h6a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1h-6a1 1 0 0 1-1-1v-5a1 1 0 0 1 1-1zM15.5 20l2-4 2 4M16.2 18.7h2.6'
const EDIT_14 = 'M7.5 2H3.2C2.5 2 2 2.5 2 3.2v7.6c0 .7.5 1.2 1.2 1.2h7.6c.7 0 1.2-.5 1.2-1.2V6.5M6 8l6-6'
const PARAGRAPH = 'M8.5 4h5M2.5 8h11M2.5 12h11'
const CHEVRON_DOWN_14 = 'M4 5.5L7 8.5 10 5.5'
const CHEVRON_UP_14 = 'M4 8.5L7 5.5 10 8.5'
const MONTH_16 =
  'M4 3.5h8A1.5 1.5 0 0 1 13.5 5v7a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V5A1.5 1.5 0 0 1 4 3.5zM5.5 2v2.5M10.5 2v2.5'
const CHEVRON_DOWN_12 = 'M3.5 5L6 7.5 8.5 5'
const CHEVRON_UP_12 = 'M3.5 7.5L6 5 8.5 7.5'
const DOTS_18 = [dot('black', 9, 4.5, 1.1), dot('black', 9, 9, 1.1), dot('black', 9, 13.5, 1.1)]
const LOCK_BODY_11 = 'M2 5.5h7a1 1 0 0 1 1 1V11a1 1 0 0 1-1 1H2a1 1 0 0 1-1-1V6.5a1 1 0 0 1 1-1z'
const CHECKED_BOX = [
  face(
    CHOSEN,
    'M4.75 1.25h10.5a3.5 3.5 0 0 1 3.5 3.5v10.5a3.5 3.5 0 0 1-3.5 3.5H4.75a3.5 3.5 0 0 1-3.5-3.5V4.75a3.5 3.5 0 0 1 3.5-3.5z',
  ),
  line('white', 'M6.2 10.2l2.6 2.6 5-5.6', 1, 1.5),
]
const EMPTY_BOX =
  'M5 2.25h8A2.75 2.75 0 0 1 15.75 5v8A2.75 2.75 0 0 1 13 15.75H5A2.75 2.75 0 0 1 2.25 13V5A2.75 2.75 0 0 1 5 2.25z'
const STAR_OF_MENTRA =
  'M8 1.8c.5 3.6 2.6 5.7 6.2 6.2-3.6.5-5.7 2.6-6.2 6.2-.5-3.6-2.6-5.7-6.2-6.2 3.6-.5 5.7-2.6 6.2-6.2z'

export const DRAWINGS = {
  SVG_arrowDown: icon(18, 18, group(0.7, line('white', 'M5 7l4 4 4-4'))),
  SVG_bianlanShow: icon(16, 16, line(IDLE, `${FRAME_16}M5.5 6v4`)),
  SVG_bianlanHide: icon(
    16,
    16,
    line(IDLE, FRAME_16),
    face(IDLE, 'M5 5.5h2.5v5H5a.5.5 0 0 1-.5-.5V6a.5.5 0 0 1 .5-.5z'),
  ),
  SVG_search: icon(14, 14, line('#ABABAB', 'M6 10a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM9 9l3 3')),
  SVG_folder: icon(18, 18, line(PALE, FOLDER_18)),
  SVG_selectedFolder: icon(16, 16, face(CHOSEN, FOLDER_16), line('white', 'M2 7.5h12')),
  SVG_addFolder: icon(16, 16, line(IDLE, `${FOLDER_16}M8 7v4M6 9h4`)),
  SVG_addFolderSelected: icon(16, 16, face(CHOSEN, FOLDER_16), line('white', 'M8 7v4M6 9h4')),
  SVG_editFolder: icon(16, 16, line(CHOSEN, OPEN_FOLDER_16 + SMALL_PENCIL)),
  SVG_defalutFolder: icon(
    18,
    18,
    line(PALE, 'M9 14H4a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 4 4h2.9c.4 0 .8.2 1.1.5l1 1h5A1.5 1.5 0 0 1 15.5 7v1'),
    line(PALE, 'M13.5 10l2.4 1.4v2.7l-2.4 1.4-2.4-1.4v-2.7z'),
    dot(PALE, 13.5, 12.7, 0.8),
  ),
  SVG_selectedDefalutFolder: icon(
    16,
    16,
    face(CHOSEN, FOLDER_16),
    line('white', 'M2 7.5h12'),
    face('white', 'M12 7.6l3.4 2v3.9l-3.4 2-3.4-2V9.6z'),
    face(CHOSEN, 'M12 8.8l2.4 1.4v2.7L12 14.3l-2.4-1.4v-2.7z'),
    dot('white', 12, 11.55, 0.9),
  ),
  SVG_folderNoteList: icon(14, 14, line(PALE, FOLDER_14)),
  SVG_allNotes: icon(
    16,
    16,
    line(
      PALE,
      'M3.5 2.5h2a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM10.5 2.5h2a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM3.5 9.5h2a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM10.5 9.5h2a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1h-2a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1z',
    ),
  ),
  SVG_selectedAllNotes: icon(
    18,
    18,
    face(
      CHOSEN,
      'M4 3h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM11 3h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1h-3a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM4 10h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1v-3a1 1 0 0 1 1-1zM11 10h3a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1h-3a1 1 0 0 1-1-1v-3a1 1 0 0 1 1-1z',
    ),
  ),
  SVG_syncDone: icon(16, 16, line('black', CLOUD_16 + CLOUD_TICK, 0.5)),
  SVG_recycle: icon(
    16,
    16,
    line(
      IDLE,
      'M2.5 4.5h11M6 4.5V3.2c0-.4.3-.7.7-.7h2.6c.4 0 .7.3.7.7v1.3M4 4.5l.5 7.6c0 .8.7 1.4 1.5 1.4h4c.8 0 1.5-.6 1.5-1.4l.5-7.6M6.7 7.5l.2 3M9.3 7.5l-.2 3',
    ),
  ),
  SVG_document: icon(16, 16, line(GREY, `${FOLDER_16}M5.5 9h5M8.5 7l2 2-2 2`)),
  SVG_cloud: icon(
    14,
    14,
    `<g clip-path="url(#clip0_4021_2720)">${line('black', CLOUD_14)}</g>`,
    '<defs><clipPath id="clip0_4021_2720"><rect width="14" height="14" fill="white"/></clipPath></defs>',
  ),
  SVG_calendar: icon(
    14,
    14,
    line(
      'black',
      'M3.5 3h7A1.5 1.5 0 0 1 12 4.5v6a1.5 1.5 0 0 1-1.5 1.5h-7A1.5 1.5 0 0 1 2 10.5v-6A1.5 1.5 0 0 1 3.5 3zM2 6h10M4.5 1.8v2.4M9.5 1.8v2.4',
    ),
  ),
  SVG_addNote: icon(16, 16, line('#1A5DC9', 'M8.5 3.5v10M3.5 8.5h10')),
  SVG_downNote: icon(12, 12, line('#9EB1D0', CHEVRON_DOWN_12)),
  SVG_upNote: icon(12, 12, line('#9EB1D0', CHEVRON_UP_12)),
  SVG_noteTypeArrow: icon(12, 12, line(IDLE, CHEVRON_DOWN_12)),
  SVG_noteTypeArrowUp: icon(12, 12, line('black', CHEVRON_UP_12, 0.6)),
  SVG_noteSort: icon(16, 16, line('black', 'M2.5 4.5h6M2.5 8h4.5M2.5 11.5h3M11.5 4v8M9.5 10l2 2 2-2')),
  SVG_noteUpdateTime: icon(12, 13, line('#808080', 'M6 11.5a4.8 4.8 0 1 0 0-9.6 4.8 4.8 0 0 0 0 9.6zM6 4v2.7l1.8 1.1')),
  SVG_recordIcon: icon(16, 16, line(IDLE, RECORD_16)),
  SVG_complexIcon: icon(16, 16, line(IDLE, COMPLEX_16)),
  SVG_richIcon: icon(16, 16, line(IDLE, RICH_16)),
  SVG_mindIcon: icon(16, 16, line(IDLE, MIND_16)),
  SVG_recordIconHollow: icon(
    14,
    14,
    line(
      'black',
      'M2.5 3h9a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM5 7.8a1 1 0 1 0 0-2 1 1 0 0 0 0 2zM9 7.8a1 1 0 1 0 0-2 1 1 0 0 0 0 2zM6 6.8h2',
    ),
  ),
  SVG_complexIconHollow: icon(
    14,
    14,
    line('black', 'M9.7 2.2l1.9 1.9-4.8 4.8-2.5.6.6-2.5zM2 12c1-.8 1.9.6 2.9 0s1.9.6 2.9 0 1.9.6 2.9 0'),
  ),
  SVG_mindIconHollow: icon(
    14,
    14,
    line(
      'black',
      'M1.5 6h2v2h-2zM3.5 7h7M10 3H8.7C7.2 3 7.4 7 5.9 7c1.5 0 1.3 4 2.8 4H10M10.5 2h2v2h-2zM10.5 6h2v2h-2zM10.5 10h2v2h-2z',
    ),
  ),
  SVG_richIconHollow: icon(
    14,
    14,
    line(
      'black',
      'M4 2h6a1.5 1.5 0 0 1 1.5 1.5v7A1.5 1.5 0 0 1 10 12H4a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 4 2zM5 4.5h4M7 4.5v3M5 10h4',
    ),
  ),
  SVG_noteFlag: icon(
    14,
    14,
    line(SEAL, 'M3.5 12.5v-10'),
    face(SEAL, 'M3.5 2h7.2c.5 0 .7.5.4.9L9.6 5l1.5 2.1c.3.4.1.9-.4.9H3.5z'),
  ),
  SVG_noteBgFlag: icon(12, 18, face(SEAL, 'M0 0h12v17.2L6 13l-6 4.2z')),
  SVG_noteFlagHollow: icon(14, 14, line('black', 'M3.5 12.5v-10h7L8.8 5l1.7 2.5h-7')),
  SVG_noteEncryptHollow: icon(
    14,
    14,
    line(
      'black',
      'M4 6h6a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V7a1 1 0 0 1 1-1zM4.7 6V4.3a2.3 2.3 0 0 1 4.6 0V6',
    ),
  ),
  SVG_encryptNoteIcon: icon(
    11,
    13,
    line(IDLE, 'M3 5.5V4a2.5 2.5 0 0 1 5 0v1.5'),
    face(IDLE, LOCK_BODY_11),
    face('white', 'M5.5 7.6a1 1 0 0 1 .5 1.9v.9H5v-.9a1 1 0 0 1 .5-1.9z'),
  ),
  SVG_syncSuccess: icon(16, 16, line('#808080', CLOUD_16 + CLOUD_TICK)),
  SVG_syncFailed: icon(16, 16, line('#808080', `${CLOUD_16}M9.8 8.6a2 2 0 1 0 .2 1.6M10 7.3v1.5H8.5`)),
  SVG_syncLoading: icon(
    16,
    16,
    line('#808080', CLOUD_16),
    dot('#808080', 5.6, 9.7, 0.75),
    dot('#808080', 8, 9.7, 0.75),
    dot('#808080', 10.4, 9.7, 0.75),
  ),
  SVG_saveNote: icon(
    16,
    16,
    line(
      'black',
      'M4 2.5h6.5l3 3V12a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5zM5.5 2.5v3h4v-3M5 13.5v-4h6v4',
      0.5,
    ),
  ),
  SVG_popperSelected: icon(12, 12, line(CHOSEN, 'M2.5 6.5L5 9l4.5-5.5')),
  SVG_sortCreate: icon(14, 14, line(LINK, EDIT_14)),
  SVG_sortUpdate: icon(14, 14, line('black', 'M7 12.2A5.2 5.2 0 1 0 7 1.8a5.2 5.2 0 0 0 0 10.4zM7 4v3l2 1.3')),
  SVG_sortAsc: icon(14, 14, line(LINK, 'M2 3h3M2 7h4.5M2 11h5M10.5 11V3M8.5 5l2-2 2 2')),
  SVG_sortDesc: icon(14, 14, line('black', 'M2 3h5M2 7h4.5M2 11h3M10.5 3v8M8.5 9l2 2 2-2')),
  SVG_sortList: icon(
    14,
    14,
    line(LINK, 'M5.5 3H12M5.5 7H12M5.5 11H12'),
    dot(LINK, 2.5, 3, 0.85),
    dot(LINK, 2.5, 7, 0.85),
    dot(LINK, 2.5, 11, 0.85),
  ),
  SVG_sortCard: icon(14, 14, line('black', TWO_BY_TWO_14)),
  SVG_addRichIcon: icon(
    14,
    14,
    line(
      'black',
      'M6.5 12H4a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 4 2h6a1.5 1.5 0 0 1 1.5 1.5v3M5 4.8h4M7 4.8v3.7M10.5 8.5v4M8.5 10.5h4',
    ),
  ),
  SVG_addMindICon: icon(
    14,
    14,
    line(
      'black',
      'M1.5 5.5h2v2h-2zM3.5 6.5h3M10 2.5H8.5c-1.5 0-.8 4-2 4 1.2 0 .5 4 2 4M10.5 1.5h2v2h-2zM10.5 8.5v4M8.5 10.5h4',
    ),
  ),
  SVG_noteBackIcon: icon(18, 18, line('black', 'M14.5 9h-11M8 4.5L3.5 9 8 13.5')),
  SVG_richStyle: icon(18, 18, line('black', 'M2.5 14L6 4.5h.5L10 14M3.7 11h5.1M12 6.5h3.5M12 10h3.5M12 13.5h3.5')),
  SVG_moreNote: icon(18, 18, ...DOTS_18),
  SVG_fullNote: icon(18, 18, line('black', 'M10.5 3.5h4V7.5M14.5 3.5l-4.5 4.5M7.5 14.5h-4v-4M3.5 14.5L8 10')),
  SVG_shareNote: icon(
    16,
    16,
    line(LINK, 'M8 9.5v-7M5.5 5L8 2.5 10.5 5M2.5 9v3A1.5 1.5 0 0 0 4 13.5h8a1.5 1.5 0 0 0 1.5-1.5V9'),
  ),
  SVG_richSearch: icon(14, 14, line('black', 'M6 10a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM9 9l3 3')),
  SVG_richShortcut: icon(14, 14, set('keyboard', 'black', [1, 1, 12])),
  SVG_richPageinfo: icon(14, 14, set('info-circle', 'black', S14)),
  SVG_richHistory: icon(14, 14, set('history', 'black', S14)),
  SVG_calendarSetting: icon(
    18,
    18,
    line('black', CALENDAR_18),
    '<rect x="9.5" y="8.5" width="8" height="9" fill="white"/>',
    line('black', NUT_18),
    dot('black', 13.5, 12.85, 1),
  ),
  SVG_calendarStar: icon(18, 18, set('star', 'black', S18)),
  SVG_reportNew: icon(12, 12, line(IDLE, 'M6.5 2.5v8M2.5 6.5h8')),
  SVG_calendarMode: icon(20, 20, line('black', `${CALENDAR_20}M3.5 8.5h13M7 3v3M13 3v3`)),
  SVG_calendarModeActive: icon(
    20,
    20,
    face(ICE, CALENDAR_20),
    face(DEEP, 'M5 4.5h10A1.5 1.5 0 0 1 16.5 6v3h-13V6A1.5 1.5 0 0 1 5 4.5z'),
    line(DEEP, `${CALENDAR_20}M7 3v3M13 3v3`),
  ),
  SVG_taskMode: icon(
    20,
    20,
    line(
      'black',
      'M5 3.5h10A1.5 1.5 0 0 1 16.5 5v10a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V5A1.5 1.5 0 0 1 5 3.5zM6.5 7.5h.6M9.5 7.5h4M6.5 12.5h.6M9.5 12.5h4',
    ),
  ),
  SVG_taskModeActive: scaled(20, 20, '0 0 16 16', face(ICE, TASKS_16), line(DEEP, TASKS_16 + TASK_ROWS_16, 1, 1)),
  SVG_annotationMode: icon(16, 16, line('black', PEN_OVER_EYE, 0.7), dot('black', 8, 11, 1.2, 0.7)),
  SVG_annotationModeHidden: icon(16, 16, line(LINK, `${PEN_OVER_EYE}M2.5 2.5l11 12`), dot(LINK, 8, 11, 1.2)),
  SVG_ocr: icon(
    18,
    18,
    line(
      'black',
      'M2.5 6V4A1.5 1.5 0 0 1 4 2.5h2M12 2.5h2A1.5 1.5 0 0 1 15.5 4v2M15.5 12v2a1.5 1.5 0 0 1-1.5 1.5h-2M6 15.5H4A1.5 1.5 0 0 1 2.5 14v-2M6.5 6.5h5M9 6.5v5.5',
    ),
  ),
  SVG_scheduleReportIcon: icon(
    16,
    17,
    face(
      '#709EB4',
      'M4 1.5h8A1.5 1.5 0 0 1 13.5 3v11a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 14V3A1.5 1.5 0 0 1 4 1.5z',
    ),
    line('white', 'M5.5 5.5h5M5.5 8.5h5M5.5 11.5h3'),
  ),
  SVG_scheduleLinkNote: icon(
    16,
    16,
    line(
      'black',
      'M6 8.8a2.4 2.4 0 0 0 3.4 0l2-2A2.4 2.4 0 0 0 8 3.4l-.5.5M8.2 6.6a2.4 2.4 0 0 0-3.4 0l-2 2A2.4 2.4 0 0 0 6.2 12l.5-.5M12 9.5v4M10 11.5h4',
    ),
  ),
  SVG_scheduleLinkNoteCustom: icon(16, 17, line('black', CHAIN_16)),
  SVG_arrowRight: icon(18, 18, line('black', 'M7 4.5L11.5 9 7 13.5')),
  SVG_arrowLeft: icon(18, 18, line('black', 'M11 4.5L6.5 9 11 13.5')),
  SVG_recordMore: icon(19, 18, dot('black', 9.5, 4.5, 1.1), dot('black', 9.5, 9, 1.1), dot('black', 9.5, 13.5, 1.1)),
  SVG_recordSearch: icon(18, 18, line('black', 'M8 13A5 5 0 1 0 8 3a5 5 0 0 0 0 10zM11.7 11.7l3.8 3.8')),
  SVG_recordFullScreen: icon(19, 18, line('black', 'M11 3.5h4.5V8M15.5 3.5l-5 5M8 14.5H3.5V10M3.5 14.5l5-5')),
  SVG_recordFullScreenCancel: icon(18, 18, line('black', 'M14.5 8H10V3.5M10 8l5-5M3.5 10H8v4.5M8 10l-5 5')),
  SVG_calendarDialog: icon(16, 16, ...DISC_TICK),
  SVG_thingDialog: icon(16, 16, ...DISC_TICK),
  SVG_dialogClose: icon(18, 18, line('black', 'M4.5 4.5l9 9M13.5 4.5l-9 9')),
  SVG_calendarDialogTime: icon(16, 18, line('black', 'M8 15A6 6 0 1 0 8 3a6 6 0 0 0 0 12zM8 5.8V9l2.3 1.4', 0.3)),
  SVG_calendarDialogRemider: icon(16, 16, line('black', BELL_16, 0.3)),
  SVG_calendarDialogRepeat: icon(16, 16, line('black', 'M13 6.3A5.3 5.3 0 1 0 13.3 8.8M13.3 3.5v3h-3', 0.3)),
  SVG_calendarDialogNote: icon(16, 16, line('black', CHAIN_16, 0.3)),
  SVG_calendarDialogContent: icon(
    16,
    16,
    ...[3, 6, 9, 12].map(
      (top) =>
        `<rect x="2.5" y="${top}" width="${top === 12 ? 7 : 11}" height="1.25" rx="0.6" fill="black" fill-opacity="0.3" stroke="white" stroke-width="0.05"/>`,
    ),
  ),
  SVG_backNote: icon(16, 16, set('arrow-back-up', 'black', S16)),
  SVG_cloud2: icon(16, 16, line(GREY, CLOUD_16)),
  SVG_article: icon(16, 16, set('article', GREY, S16)),
  SVG_reocr: icon(18, 18, line('black', TURN_18, 0.7)),
  SVG_richOpen: icon(16, 16, set('external-link', 'black', S16)),
  SVG_appendNote: icon(
    16,
    16,
    line(
      'black',
      'M4.5 2.5h7a1.5 1.5 0 0 1 1.5 1.5v8a1.5 1.5 0 0 1-1.5 1.5h-7a1.5 1.5 0 0 1-1.5-1.5v-8a1.5 1.5 0 0 1 1.5-1.5zM8 5.5v5M5.5 8h5',
    ),
  ),
  SVG_thingMore: icon(
    18,
    18,
    dot('#141718', 9, 4.5, 1.1, 0.5),
    dot('#141718', 9, 9, 1.1, 0.5),
    dot('#141718', 9, 13.5, 1.1, 0.5),
  ),
  SVG_arrowBottom: icon(14, 14, line('black', CHEVRON_DOWN_14)),
  SVG_arrowTop: icon(14, 14, line('black', CHEVRON_UP_14)),
  SVG_calendarArrowRight: icon(14, 14, line('black', 'M5.5 4l3 3-3 3', 0.5)),
  SVG_calendarDialogClose: icon(20, 20, line('black', 'M5.5 5.5l9 9M14.5 5.5l-9 9', 0.5)),
  SVG_calendarReportRestart: icon(18, 18, line('black', TURN_18, 0.7)),
  SVG_calendarTabIcon: icon(
    16,
    16,
    face(MARK, 'M4 3h8a1.5 1.5 0 0 1 1.5 1.5V12a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4.5A1.5 1.5 0 0 1 4 3z'),
    line(MARK, 'M5.5 2v2M10.5 2v2'),
    line('white', 'M4.5 7h7'),
  ),
  SVG_thingTabIcon: icon(16, 16, face(MARK, TASKS_16), line('white', TASK_ROWS_16)),
  SVG_calendarLinkNote: icon(
    18,
    18,
    '<mask id="calendar_link_hairline" style="mask-type:alpha"><rect width="18" height="18" fill="black"/></mask>',
    line(
      'black',
      'M7 3h7a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM7 11h7a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1v-2a1 1 0 0 1 1-1zM6 5H4a1 1 0 0 0-1 1v6a1 1 0 0 0 1 1h2',
    ),
    `<g mask="url(#calendar_link_hairline)">${line('white', 'M6 9h9', 1, 0.05)}</g>`,
  ),
  SVG_rightIcon: icon(13, 12, line(LINK, 'M2.5 6.5L5.2 9.2l5.3-6')),
  SVG_indent: icon(16, 16, line('white', PARAGRAPH, 1, 1.3), line('black', PARAGRAPH), face('black', 'M5.5 2v4l-3-2z')),
  SVG_noindent: icon(
    16,
    16,
    line('white', PARAGRAPH, 1, 1.3),
    line('black', PARAGRAPH),
    face('black', 'M2.5 2v4l3-2z'),
  ),
  SVG_speaker: icon(
    14,
    14,
    '<mask id="speaker_hairline" style="mask-type:alpha"><rect width="14" height="14" fill="black"/></mask>',
    line(LINK, EDIT_14),
    `<g mask="url(#speaker_hairline)">${line('white', 'M6.5 8.5L12.5 2.5', 1, 0.05)}</g>`,
  ),
  SVG_time: icon(14, 14, line(LINK, 'M7 12.2A5.2 5.2 0 1 0 7 1.8a5.2 5.2 0 0 0 0 10.4zM7 4v3l2 1.3')),
  SVG_mentraHistory: icon(18, 18, set('history', 'black', S18)),
  SVG_mentraSettings: icon(18, 18, set('settings', 'black', S18)),
  SVG_complexEditMind: icon(
    38,
    32,
    line(
      'currentColor',
      'M20 9.5h-6.5A1.5 1.5 0 0 0 12 11v11.5A1.5 1.5 0 0 0 13.5 24H25a1.5 1.5 0 0 0 1.5-1.5V16M18 18l8.5-8.5',
    ),
  ),
  SVG_warning: icon(
    10,
    10,
    line('black', 'M5 9.2A4.2 4.2 0 1 0 5 .8a4.2 4.2 0 0 0 0 8.4zM5 4.8v2', 0.5, 1),
    dot('black', 5, 3, 0.6, 0.5),
  ),
  SVG_encryptNoteIcon2: icon(
    32,
    36,
    line(
      IDLE,
      'M8.5 15v-4a7.5 7.5 0 0 1 15 0v4M6 15.5h20a2 2 0 0 1 2 2V31a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V17.5a2 2 0 0 1 2-2zM16 22.5v4',
    ),
  ),
  SVG_writeRecord: icon(28, 28, line('black', SPEECH_TO_TEXT_28)),
  SVG_writeRecordActive: icon(28, 28, line(MARK, SPEECH_TO_TEXT_28)),
  SVG_copy: icon(28, 28, set('copy', 'black', MIDDLE)),
  SVG_export_opus_icon: icon(
    18,
    18,
    line(EXPORT, PAGE_18),
    face(EXPORT, 'M2 8h14a1 1 0 0 1 1 1v4a1 1 0 0 1-1 1H2a1 1 0 0 1-1-1V9a1 1 0 0 1 1-1z'),
    letters('white', 'OPUS', 2.6, 9.4, 3.2, 0.8),
  ),
  SVG_export_mp3_icon: icon(18, 18, set('music', EXPORT, S18)),
  SVG_export_pdf_icon: icon(18, 18, line(EXPORT, PAGE_18), letters(EXPORT, 'PDF', 5, 9.5, 3.6, 0.9)),
  SVG_export_word_icon: icon(18, 18, line(EXPORT, `${PAGE_18}M6 9l1.5 4.5L9 10l1.5 3.5L12 9`)),
  SVG_export_image_icon: icon(18, 18, set('photo', EXPORT, S18)),
  SVG_export_md_icon: icon(16, 16, line(EXPORT, `${PAGE_16}M5.5 12V8.5L8 11l2.5-2.5V12`)),
  SVG_search_filter_icon: icon(16, 16, set('filter', 'black', S16)),
  SVG_search_icon: icon(16, 16, line('black', 'M7 11.5a4.5 4.5 0 1 0 0-9 4.5 4.5 0 0 0 0 9zM10.3 10.3l3.2 3.2', 0.6)),
  SVG_search_close_icon: icon(16, 16, dot(IDLE, 8, 8, 6.5), line('white', 'M5.8 5.8l4.4 4.4M10.2 5.8l-4.4 4.4')),
  SVG_edit: icon(16, 16, set('pencil', 'black', S16)),
  SVG_cardMore: icon(16, 16, dot('black', 3.5, 8, 1.1), dot('black', 8, 8, 1.1), dot('black', 12.5, 8, 1.1)),
  SVG_addFolder2: icon(16, 16, line(LINK, `${FOLDER_16}M8 7v4M6 9h4`)),
  SVG_audioPlay: icon(16, 16, face('black', 'M5 3.6c0-.5.5-.8.9-.5l6.7 4.4c.4.2.4.8 0 1l-6.7 4.4c-.4.3-.9 0-.9-.5z')),
  SVG_audioPause: icon(16, 16, face('black', 'M4 3h3v10H4zM9 3h3v10H9z')),
  SVG_audioPrev: icon(16, 16, line('black', 'M3.5 4v8M12.5 4v8L6 8z')),
  SVG_audioNext: icon(16, 16, line('black', 'M12.5 4v8M3.5 4v8L10 8z')),
  SVG_singlePage: icon(
    16,
    16,
    line('black', 'M1.5 4.5v-3h3M11.5 1.5h3v3M14.5 11.5v3h-3M4.5 14.5h-3v-3M5.5 4.5h5v7h-5z'),
  ),
  SVG_mixclose: icon(16, 16, line(GREY, 'M4 4l8 8M12 4l-8 8')),
  SVG_mixmore: icon(18, 18, dot(GREY, 4.5, 9, 1.1), dot(GREY, 9, 9, 1.1), dot(GREY, 13.5, 9, 1.1)),
  SVG_recordtransfer: icon(16, 16, line('#404040', SPEECH_TO_TEXT_16)),
  SVG_mixmoreV2: icon(18, 18, dot('#1A1A1A', 9, 4.5, 1.1), dot('#1A1A1A', 9, 9, 1.1), dot('#1A1A1A', 9, 13.5, 1.1)),
  SVG_eyeshow: scaled(16, 16, '0 0 14 14', line(TOOL, EYE_14, 1, 1.1)),
  SVG_eyeshide: scaled(16, 16, '0 0 14 14', line(TOOL, `${EYE_14}M2.5 2.5l9 9`, 1, 1.1)),
  SVG_minsearch: icon(12, 12, line(GREY, 'M5.2 8.7a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7zM7.8 7.8l2.7 2.7')),
  SVG_mixTriangle: icon(16, 16, line(TOOL, 'M8 2.8l5.8 10.2H2.2z')),
  SVG_mixCircle: icon(16, 16, line(TOOL, 'M8 13.5a5.5 5.5 0 1 0 0-11 5.5 5.5 0 0 0 0 11z')),
  SVG_mixStar: icon(16, 16, set('star', TOOL, S16)),
  SVG_mixListAdd: icon(16, 16, set('file-plus', TOOL, S16)),
  SVG_mixListMove: icon(16, 16, set('arrows-sort', TOOL, S16)),
  SVG_mixListCopy: icon(16, 16, set('copy', TOOL, S16)),
  SVG_mixListDelete: icon(16, 16, set('trash', TOOL, S16)),
  SVG_mixListArrowDown: icon(14, 14, line(TOOL, CHEVRON_DOWN_14)),
  SVG_mixListArrowUp: icon(14, 14, line(TOOL, CHEVRON_UP_14)),
  SVG_mixSwitchPrev: icon(14, 14, line(TOOL, 'M8.5 4l-3 3 3 3')),
  SVG_mixSwitchNext: icon(14, 14, line(TOOL, 'M5.5 4l3 3-3 3')),
  SVG_mixSwitchCatalog: icon(16, 16, line(TOOL, `${FRAME_16}M6.5 3.5v9M4.2 6h.6M4.2 8.5h.6`)),
  SVG_mixCopy: icon(18, 19, set('copy', '#404040', S18)),
  SVG_mixMic: icon(16, 16, set('microphone', TOOL, S16)),
  SVG_mixup: icon(12, 12, line(IDLE, CHEVRON_UP_12)),
  SVG_fusionIconHollow: icon(16, 16, line(GREY, FUSION_16)),
  SVG_fusionIcon: icon(16, 16, line(IDLE, FUSION_16)),
  SVG_fusionIcon_SM: icon(
    14,
    14,
    line(
      'black',
      'M6 12H4a1.5 1.5 0 0 1-1.5-1.5v-7A1.5 1.5 0 0 1 4 2h5a1.5 1.5 0 0 1 1.5 1.5v2M5 5h3M5 7.5h1.5M11.3 7.2l1.2 1.2-3.6 3.6-1.6.4.4-1.6z',
    ),
  ),
  SVG_exportPDF: icon(
    16,
    17,
    line(GREY, `${PAGE_16}M5 9l1.2-3L7.4 9M5.4 8h1.6M9.5 8.5h1.5M5 11.5h2M9 12.8l1-1.3 1.2 1.3z`, 1, 1.1),
  ),
  SVG_exportDOC: icon(16, 17, line(GREY, `${PAGE_16}M5.3 8l1.2 4L8 9l1.5 3 1.2-4`, 1, 1.1)),
  SVG_exportIMG: icon(
    16,
    16,
    line(GREY, `${FRAME_16}M2.8 11.5l3.2-3 2.2 2 1.6-1.4 3.4 3M10.3 7.2a.8.8 0 1 0 0-1.6.8.8 0 0 0 0 1.6z`),
  ),
  SVG_exportMP3: icon(16, 17, line(GREY, 'M7.5 12V3.5l5 1.5v2.5l-5-1.5M5.5 14a2 2 0 1 0 0-4 2 2 0 0 0 0 4z')),
  SVG_microphoneIcon: icon(
    14,
    15,
    line(IDLE, 'M7 2a2 2 0 0 1 2 2v3a2 2 0 0 1-4 0V4a2 2 0 0 1 2-2zM3.5 7a3.5 3.5 0 0 0 7 0M7 10.5v2.5M5 13h4'),
  ),
  SVG_mixToolsArrowLeft: icon(12, 12, line(IDLE, 'M4.5 3.5L7 6 4.5 8.5')),
  SVG_mixToolsArrowSearch: icon(14, 14, line(GREY, 'M6 10a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM9 9l3 3')),
  SVG_mixToolsArrowShortcut: icon(14, 14, set('keyboard', GREY, [1, 1, 12])),
  SVG_mixToolsRecordTransfer: icon(16, 16, line(TOOL, SPEECH_TO_TEXT_16)),
  SVG_newTag: icon(
    29,
    12,
    '<rect width="29" height="12" rx="6" fill="#DCE7FD"/>',
    line(
      '#1F3A72',
      'M6 8.6V3.4l3.7 5.2V3.4M11.9 6.7h3.1c0-1-.6-1.6-1.5-1.6s-1.6.7-1.6 1.8.7 1.7 1.6 1.7c.6 0 1.1-.2 1.4-.6M16.9 5.2l1.1 3.3 1.3-3.1 1.3 3.1 1.1-3.3',
      1,
      1,
    ),
  ),
  SVG_mixHint: icon(16, 16, set('bulb', TOOL, S16)),
  SVG_newRich: icon(
    16,
    16,
    face(
      '#7EA89B',
      'M4 1.5h7A2.5 2.5 0 0 1 13.5 4v8a2.5 2.5 0 0 1-2.5 2.5H4A2.5 2.5 0 0 1 1.5 12V4A2.5 2.5 0 0 1 4 1.5z',
    ),
    line('white', 'M4 4.5h4M6 4.5V8M10 5h1.5M4 11h3'),
    dot('white', 12, 12, 3.6),
    dot('#7EA89B', 12, 12, 2.9),
    line('white', 'M12 10.6v2.8M10.6 12h2.8', 1, 1),
  ),
  SVG_refresh: icon(16, 16, line('currentColor', 'M13 6.3A5.3 5.3 0 1 0 13.3 8.8M13.3 3.5v3h-3')),
  SVG_vireduvu: icon(16, 16, set('layout-columns', TOOL, S16)),
  SVG_articleLayoutRegular: icon(18, 18, set('wand', 'black', S18)),
  SVG_mixRegular: icon(16, 16, set('align-left', TOOL, S16)),
  SVG_mixSwitchLanguage: icon(16, 16, set('language', TOOL, S16)),
  SVG_mixAppendNote: icon(16, 16, set('file-arrow-right', TOOL, S16)),
  SVG_like: icon(16, 16, set('thumb-up', 'black', S16)),
  SVG_liked: icon(16, 16, full('thumb-up', CHOSEN, S16)),
  SVG_dislike: icon(16, 16, set('thumb-down', 'black', S16)),
  SVG_disliked: icon(16, 16, full('thumb-down', CHOSEN, S16)),
  SVG_mixClose: icon(
    16,
    16,
    line(GREY, 'M8 14.2A6.2 6.2 0 1 0 8 1.8a6.2 6.2 0 0 0 0 12.4zM5.8 5.8l4.4 4.4M10.2 5.8l-4.4 4.4'),
  ),
  SVG_emptySummary: icon(
    64,
    64,
    line(IDLE, 'M36 52.5H17.5a3 3 0 0 1-3-3v-35a3 3 0 0 1 3-3h29a3 3 0 0 1 3 3v17M22 21.5h20M22 29.5h14M22 37.5h9'),
    line(IDLE, 'M49 36.5l4 4-13 13-5.5 1.5 1.5-5.5z'),
  ),
  SVG_mixAppendNote2: icon(16, 16, set('file-text-plus', 'black', S16)),
  SVG_mixReSum: icon(16, 16, set('refresh', 'black', S16)),
  SVG_driveUpload: icon(
    16,
    16,
    line('black', 'M8 10.5v-8M5 5.5l3-3 3 3M2.5 10.5V12A1.5 1.5 0 0 0 4 13.5h8a1.5 1.5 0 0 0 1.5-1.5v-1.5'),
  ),
  SVG_driveDownload: icon(
    16,
    16,
    line('black', 'M8 2.5v8M5 7.5l3 3 3-3M2.5 10.5V12A1.5 1.5 0 0 0 4 13.5h8a1.5 1.5 0 0 0 1.5-1.5v-1.5'),
  ),
  SVG_driveTransfer: icon(16, 16, line('black', 'M5.5 13V3L2.8 5.7M10.5 3v10l2.7-2.7')),
  SVG_driveFolder: icon(16, 16, line('black', FOLDER_16)),
  SVG_driveNewFolder: icon(16, 16, line('black', `${FOLDER_16}M8 7v4M6 9h4`)),
  SVG_driveMove: icon(16, 16, line('black', `${FOLDER_16}M5.5 9h5M8.8 7.2L10.5 9l-1.7 1.8`)),
  SVG_driveRename: icon(16, 16, line('black', 'M11 2.5L13.5 5l-7.7 7.7-3.3.8.8-3.3zM9.5 4L12 6.5')),
  SVG_driveDelete: icon(
    16,
    16,
    line(
      'black',
      'M2.5 4.5h11M6 4.5v-2h4v2M4 4.5l.5 7.6c0 .8.7 1.4 1.5 1.4h4c.8 0 1.5-.6 1.5-1.4l.5-7.6M6.7 7.5l.2 3M9.3 7.5l-.2 3',
    ),
  ),
  SVG_driveClean: icon(16, 16, line('black', 'M8 2v4.5M4 6.5h8l.5 2.5h-9zM3.5 9l-1 4.5h11l-1-4.5M6 11.5v2M10 11.5v2')),
  SVG_driveRetry: icon(
    16,
    16,
    line('black', 'M2.7 7a5.4 5.4 0 0 1 10-1.6M13 2.5v3h-3M13.3 9a5.4 5.4 0 0 1-10 1.6M3 13.5v-3h3'),
  ),
  SVG_driveArrow: icon(16, 16, line('black', 'M8 3v10M4 9l4 4 4-4')),
  SVG_driveAlert: icon(16, 16, line('black', 'M8 14a6 6 0 1 0 0-12 6 6 0 0 0 0 12zM8 4.8v3.7M8 10.8v.2')),
  SVG_driveDone: icon(16, 16, line('black', 'M8 14a6 6 0 1 0 0-12 6 6 0 0 0 0 12zM5.5 8.2l1.8 1.8 3.2-3.7')),
  SVG_exportDone: icon(24, 24, line('black', 'M12 22a10 10 0 1 0 0-20 10 10 0 0 0 0 20zM7.5 12.3l3 3 6-6.3')),
  SVG_exportFailed: icon(24, 24, line('black', 'M12 22a10 10 0 1 0 0-20 10 10 0 0 0 0 20zM8.5 8.5l7 7M15.5 8.5l-7 7')),
  SVG_exportBack: icon(16, 16, line('black', 'M13.5 8h-11M6.5 4l-4 4 4 4')),
  SVG_driveCloud: icon(16, 16, line('black', CLOUD_16)),
  SVG_driveOffline: icon(16, 16, line('black', `${CLOUD_16}M3 2.5l10.5 11.5`)),
  SVG_driveImage: icon(
    16,
    16,
    line(
      'black',
      'M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5zM2.7 11.5L6 8.2l2.5 2.3 1.7-1.5 3.1 2.8M10.1 5.8h.2',
    ),
  ),
  SVG_driveText: icon(16, 16, line('black', `${PAGE_16}M5.7 8.5h4.6M5.7 11.2h3`)),
  SVG_driveWord: icon(16, 16, line('black', `${PAGE_16}M5.3 8l1.2 4L8 8.7 9.5 12l1.2-4`)),
  SVG_driveExcel: icon(16, 16, line('black', `${PAGE_16}M6 8l4 4M10 8l-4 4`)),
  SVG_drivePpt: icon(16, 16, line('black', `${PAGE_16}M6.5 12.2V7.5h1.9a1.4 1.4 0 0 1 0 2.8H6.5`)),
  SVG_drivePdf: icon(
    16,
    16,
    line('black', `${PAGE_16}M5.3 12c1.5-.9 2.5-2.7 2.6-4.7.3 1.9 1.3 3.1 2.9 3.6-1.9-.2-3.8.1-5.5 1.1z`),
  ),
  SVG_driveBook: icon(
    16,
    16,
    line('black', 'M8 4.2C6.8 3.2 4.8 2.9 2 3v9.5c2.8-.1 4.8.2 6 1.2 1.2-1 3.2-1.3 6-1.2V3c-2.8-.1-4.8.2-6 1.2v9.5'),
  ),
  SVG_shelfBooks: icon(16, 16, line('black', 'M2.5 2.5h3v11h-3zM5.5 4.5h3v9h-3zM9.3 4.4l2.6-.7 2.4 9.2-2.6.7z')),
  SVG_shelfOffice: icon(
    16,
    16,
    line(
      'black',
      'M3.5 5h9A1.5 1.5 0 0 1 14 6.5V12a1.5 1.5 0 0 1-1.5 1.5h-9A1.5 1.5 0 0 1 2 12V6.5A1.5 1.5 0 0 1 3.5 5zM5.5 5V3.5a1 1 0 0 1 1-1h3a1 1 0 0 1 1 1V5M2 9h12',
    ),
  ),
  SVG_shelfFlag: icon(16, 16, line('black', 'M4 14V2.5h8L10 5.5l2 3H4')),
  SVG_shelfSelect: icon(
    16,
    16,
    line(
      'black',
      'M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5zM5.5 8.2l1.8 1.8 3.2-3.7',
    ),
  ),
  SVG_shelfGrid: icon(16, 16, line('black', 'M2.5 2.5h4v4h-4zM9.5 2.5h4v4h-4zM2.5 9.5h4v4h-4zM9.5 9.5h4v4h-4z')),
  SVG_shelfList: icon(
    16,
    16,
    line('black', 'M6 4h7.5M6 8h7.5M6 12h7.5'),
    ...[4, 8, 12].map((y) => dot('black', 3, y, 0.9)),
  ),
  SVG_shelfCloudDown: icon(
    16,
    16,
    line(
      'black',
      'M4.7 11.5a2.5 2.5 0 0 1-.5-4.9 4 4 0 0 1 7.7-.43 2.7 2.7 0 0 1-.6 5.330M8 8v5.5M6.2 11.8L8 13.6l1.8-1.8',
    ),
  ),
  SVG_shelfMore: icon(16, 16, ...[3.5, 8, 12.5].map((x) => dot('black', x, 8, 1))),
  SVG_shelfClose: icon(16, 16, line('black', 'M4 4l8 8M12 4l-8 8')),
  SVG_exportCloud: icon(20, 20, set('cloud-download', DEEP, S20)),
  SVG_exportLocal: icon(
    20,
    20,
    '<mask id="export_local_corner" style="mask-type:alpha"><path d="M0 0h20v20h-9V9H0z" fill="black"/></mask>',
    `<g mask="url(#export_local_corner)">${line(DEEP, 'M5 3.5h10A1.5 1.5 0 0 1 16.5 5v10a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 15V5A1.5 1.5 0 0 1 5 3.5z')}</g>`,
    line(DEEP, 'M12.5 7.5l-8 8M4.5 10.5v5h5'),
  ),
  SVG_radio: icon(20, 20, line(IDLE, 'M10 17.5a7.5 7.5 0 1 0 0-15 7.5 7.5 0 0 0 0 15z')),
  SVG_radio_checked: icon(20, 20, dot(TOOL, 10, 10, 8), line('white', 'M6.3 10.2l2.6 2.6 4.8-5.4', 1, 1.5)),
  SVG_notePickerCheckbox: icon(18, 18, `<path d="${EMPTY_BOX}" stroke="#A5A5A5" stroke-width="1.5"/>`),
  SVG_notePickerCheckboxChecked: icon(20, 20, ...CHECKED_BOX),
  SVG_notePickerCheckboxDisabled: icon(
    18,
    18,
    `<path d="${EMPTY_BOX}" fill="#F5F5F5" stroke="#D5D5D5" stroke-width="1.5"/>`,
  ),
  SVG_notePickerCheckboxCheckedDisabled: icon(20, 20, group(0.5, ...CHECKED_BOX)),
  SVG_goto_arrow: icon(12, 12, line('currentColor', 'M3 3.5L5.5 6 3 8.5M6.5 3.5L9 6 6.5 8.5')),
  SVG_updateNewVersion: icon(16, 16, set('circle-arrow-up', LINK, S16)),
  SVG_mentraNote: icon(16, 16, set('notes', MENTRA, S16)),
  SVG_aiFile: icon(16, 16, set('file-text-spark', MENTRA, S16)),
  SVG_export_mentra: icon(18, 18, set('file-export', 'black', S18)),
  SVG_mentraMessageCopy: icon(16, 16, set('copy', 'black', S16)),
  SVG_mentraMessageCheck: icon(16, 16, line('#6090DD', 'M3 8.5l3.5 3.5L13 4.5')),
  SVG_mentraMessageExport: scaled(
    14,
    14,
    '6 6 18 18',
    `<path d="M14.4 7.5a.6.6 0 0 1 1.2 0v8.55l2.48-2.47a.6.6 0 0 1 .84.84l-3.5 3.5a.6.6 0 0 1-.84 0l-3.5-3.5a.6.6 0 0 1 .84-.84l2.48 2.47zM7.5 17.4a.6.6 0 0 1 .6.6v2.5c0 .78.62 1.4 1.4 1.4h11c.78 0 1.4-.62 1.4-1.4V18a.6.6 0 0 1 1.2 0v2.5a2.6 2.6 0 0 1-2.6 2.6h-11a2.6 2.6 0 0 1-2.6-2.6V18a.6.6 0 0 1 .6-.6z" fill="currentColor" fill-rule="evenodd" clip-rule="evenodd"/>`,
  ),
  SVG_mentraDialogClose: icon(14, 14, line('black', 'M3.5 3.5l7 7M10.5 3.5l-7 7')),
  SVG_mentraDialogStar: icon(16, 16, face(MENTRA, STAR_OF_MENTRA)),
  SVG_mentraFeedbackHeaderIcon: icon(20, 20, set('message-report', MENTRA, S20)),
  SVG_mentraFeedbackFlower: icon(48, 48, set('flower', MENTRA, [4, 4, 40])),
  SVG_mentraItemOne: icon(20, 20, set('gift', MENTRA, S20)),
  SVG_mentraItemTwo: icon(20, 20, set('notebook', MENTRA, S20)),
  SVG_mentraItemThree: icon(20, 20, set('device-mobile-message', MENTRA, S20)),
  SVG_mentraChatInputAdd: icon(18, 18, line('black', 'M9 3.5v11M3.5 9h11')),
  SVG_mentraChatInputAttachment: icon(18, 18, set('paperclip', 'black', S18)),
  SVG_previewZoomIn: icon(
    16,
    16,
    line('black', 'M7 11.5a4.5 4.5 0 1 0 0-9 4.5 4.5 0 0 0 0 9zM10.3 10.3l3.2 3.2M7 5v4M5 7h4'),
  ),
  SVG_previewZoomOut: icon(
    16,
    16,
    line('black', 'M7 11.5a4.5 4.5 0 1 0 0-9 4.5 4.5 0 0 0 0 9zM10.3 10.3l3.2 3.2M5 7h4'),
  ),
  SVG_previewRotate: icon(16, 16, line('black', 'M13.3 9.5a5.5 5.5 0 1 1-1.5-5.3L13.5 6M13.5 2.5V6H10')),
  SVG_previewStrip: icon(
    16,
    16,
    line('black', 'M3 2.5h10v6H3zM2.5 11h2.5v2.5H2.500zM6.7 11h2.600v2.5H6.700zM11 11h2.5v2.5H11z'),
  ),
  SVG_stationNotebook: icon(
    16,
    16,
    line(
      'black',
      'M4 1.5h8A1.5 1.5 0 0 1 13.5 3v10a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 13V3A1.5 1.5 0 0 1 4 1.5zM5 1.5v13M7.3 6.5c.7-1 1.3.7 2 0s1.2.3 1.9-.3',
    ),
  ),
  SVG_stationPhone: icon(
    16,
    16,
    line(
      'black',
      'M6 1.5h4A1.5 1.5 0 0 1 11.5 3v10a1.5 1.5 0 0 1-1.5 1.5H6A1.5 1.5 0 0 1 4.5 13V3A1.5 1.5 0 0 1 6 1.5zM7.3 12.2h1.4',
    ),
  ),
  SVG_stationComputer: icon(
    16,
    16,
    line('black', 'M3 3h10a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1H3a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM5.5 13.5h5M8 11v2.5'),
  ),
  SVG_stationChats: icon(
    16,
    16,
    line(
      'black',
      'M10.8 5.5C10.4 3.8 8.6 2.5 6.3 2.5 3.7 2.5 1.5 4.2 1.5 6.4c0 1.2.6 2.2 1.6 2.9l-.4 1.6 1.9-.9M10.5 6.5c2.2 0 4 1.4 4 3.2 0 1-.5 1.8-1.3 2.4l.3 1.4-1.6-.8-1.4.2c-2.2 0-4-1.4-4-3.2s1.8-3.2 4-3.2z',
    ),
  ),
  SVG_stationLink: icon(
    16,
    16,
    line('black', 'M6.5 9.5l3-3M7.3 4.4l1-1a3 3 0 0 1 4.3 4.3l-1 1M8.7 11.6l-1 1a3 3 0 0 1-4.3-4.3l1-1'),
  ),
  SVG_stationMusic: icon(
    16,
    16,
    line(
      'black',
      'M6 12V3.5l7-1.5v8.500M6 12a1.8 1.8 0 1 1-3.6 0A1.8 1.8 0 0 1 6 12zM13 10.500a1.8 1.8 0 1 1-3.6 0 1.8 1.8 0 0 1 3.6 0z',
    ),
  ),
  SVG_stationFile: icon(16, 16, line('black', PAGE_16)),
} as const satisfies Readonly<Record<string, Drawing>>

/** Glyphs that take the colour and size of the text around them. */
export const GLYPHS = {
  'icon-win-minimize': icon(12, 12, line('black', 'M1.5 6.5h9', 1, 1)),
  'icon-win-maximize': icon(12, 12, line('black', 'M1.5 1.5h9v9h-9z', 1, 1)),
  'icon-win-window': icon(12, 12, line('black', 'M1.5 3.5h7v7h-7zM3.5 3.5v-2h7v7h-2', 1, 1)),
  'icon-win-close': icon(12, 12, line('black', 'M1.5 1.5l9 9M10.5 1.5l-9 9', 1, 1)),
  'icon-warning': icon(
    18,
    18,
    line('black', 'M9 16A7 7 0 1 0 9 2a7 7 0 0 0 0 14zM9 5.5V10'),
    dot('black', 9, 12.5, 0.9),
  ),
  'icon-note-defaultfile': icon(16, 16, line('black', `${OPEN_FOLDER_16}M12 8.8l2.4 1.4v2.7L12 14.3l-2.4-1.4v-2.7z`)),
  'icon-note-file': icon(16, 16, line('black', FOLDER_16)),
  'icon-fenxiang': icon(
    16,
    16,
    line('black', 'M8 9.5v-7M5.5 5L8 2.5 10.5 5M2.5 9v3A1.5 1.5 0 0 0 4 13.5h8a1.5 1.5 0 0 0 1.5-1.5V9'),
  ),
  'icon-save': icon(16, 16, set('device-floppy', 'black', S16)),
  'icon-OCR1': icon(16, 16, set('text-scan-2', 'black', S16)),
  'icon-mulu': icon(16, 16, line('black', `${FRAME_16}M6.5 3.5v9`)),
  'icon-refresh': icon(16, 16, line('black', 'M13 6.3A5.3 5.3 0 1 0 13.3 8.8M13.3 3.5v3h-3')),
  'icon-create': icon(16, 16, set('edit', 'black', S16)),
  'icon-update': icon(16, 16, set('clock', 'black', S16)),
  'icon-sort': icon(16, 16, line('black', 'M2.5 4.5h6M2.5 8h4.5M2.5 11.5h3M11.5 4v8M9.5 10l2 2 2-2')),
  'icon-send': icon(16, 16, set('note', 'black', S16)),
  'icon-newFolder': icon(16, 16, line('black', `${FOLDER_16}M8 7v4M6 9h4`)),
  'icon-all': icon(16, 16, set('layout-grid', 'black', S16)),
  'icon-alls': icon(16, 16, full('layout-grid', 'black', S16)),
  'icon-deleted': icon(16, 16, set('trash', 'black', S16)),
  'icon-deleteds': icon(16, 16, full('trash', 'black', S16)),
  'icon-notes': icon(16, 16, set('notes', 'black', S16)),
  'icon-notes-active': icon(16, 16, full('notes', 'black', S16)),
  'icon-calendar': icon(16, 16, set('calendar', 'black', S16)),
  'icon-calendar-active': icon(16, 16, full('calendar', 'black', S16)),
  'icon-schedule': icon(16, 16, set('calendar-event', 'black', S16)),
  'icon-schedule-active': icon(16, 16, full('calendar-event', 'black', S16)),
  'icon-things': icon(16, 16, set('square-check', 'black', S16)),
  'icon-things-active': icon(16, 16, full('square-check', 'black', S16)),
  'icon-nimble': icon(16, 16, set('star', 'black', S16)),
  'icon-nimble-active': icon(16, 16, full('star', 'black', S16)),
  'icon-book': icon(16, 16, line('black', 'M2.5 2.5h3v11h-3zM5.5 4.5h3v9h-3zM9.3 4.4l2.6-.7 2.4 9.2-2.6.7z')),
  'icon-book-active': icon(16, 16, face('black', 'M2 2h3.3v12H2zM6 4h3v10H6zM9.4 4.2l2.9-.8 2.5 9.8-2.9.8z')),
  'icon-office': icon(16, 16, set('file-text', 'black', S16)),
  'icon-office-active': icon(16, 16, full('file-text', 'black', S16)),
  'icon-bookshelf': icon(16, 16, set('book-2', 'black', S16)),
  'icon-bookshelf-active': icon(16, 16, full('book-2', 'black', S16)),
  'icon-drive': icon(16, 16, set('cloud', 'black', S16)),
  'icon-drive-active': icon(16, 16, full('cloud', 'black', S16)),
  'icon-fileport': icon(16, 16, set('message-2', 'black', S16)),
  'icon-fileport-active': icon(16, 16, full('message-2', 'black', S16)),
  'icon-followStar': icon(16, 16, set('star', 'black', S16)),
  'icon-followStars': icon(16, 16, full('star', 'black', S16)),
  'icon-followStar7': icon(16, 16, line('black', `${MONTH_16}M6.3 7h3.4l-2 4`)),
  'icon-followStar7s': fullMonth('M5.7 6.4v1.2h2.9l-1.9 3.7h1.4l2.4-4.7v-.2z'),
  'icon-followStar30': icon(16, 16, line('black', `${MONTH_16}M7 7.8L8.3 7v4`)),
  'icon-followStar30s': fullMonth('M7.9 6.3l-1.5.9v1.4l1.3-.8v3.7H9V6.3z'),
  'icon-followStar60': icon(16, 16, line('black', `${MONTH_16}M6.5 6.8h3L8 8.5c2.3 0 2 3.6-1.5 2.4`)),
  'icon-followStar60s': fullMonth(
    'M5.9 6.2v1.2h2.2L6.9 8.8v.3h1.1c1.5 0 1.3 2.1-1.3 1.2l-.5 1.2c4.3 1.4 5-2.5 2.9-3.4l1.2-1.4v-.5z',
  ),
  'icon-allTodo': icon(16, 16, set('clipboard-list', 'black', S16)),
  'icon-allToDos': icon(16, 16, full('clipboard-list', 'black', S16)),
  'icon-a-arrow': icon(12, 12, line('black', 'M4.5 3.5L7 6 4.5 8.5')),
  'icon-a-arrow3': icon(12, 12, line('black', CHEVRON_DOWN_12)),
  'icon-a-Property1chexiao': icon(16, 16, set('arrow-back-up', 'black', S16)),
  'icon-a-Property1huanyuan': icon(16, 16, set('arrow-forward-up', 'black', S16)),
  'icon-key-copy': icon(16, 16, set('copy', 'black', S16)),
  'icon-key-paste': icon(16, 16, set('clipboard', 'black', S16)),
  'icon-key-cut': icon(16, 16, set('cut', 'black', S16)),
  'icon-key-delete': icon(16, 16, set('trash', 'black', S16)),
  'icon-key-sibling': icon(16, 16, set('row-insert-bottom', 'black', S16)),
  'icon-key-root': icon(16, 16, set('current-location', 'black', S16)),
  'icon-key-select': icon(16, 16, set('pointer', 'black', S16)),
  'icon-key-multi': icon(16, 16, set('marquee-2', 'black', S16)),
  'icon-key-before': icon(16, 16, set('row-insert-top', 'black', S16)),
  'icon-key-child': icon(16, 16, set('subtask', 'black', S16)),
  'icon-key-indent': icon(16, 16, set('indent-increase', 'black', S16)),
  'icon-key-outdent': icon(16, 16, set('indent-decrease', 'black', S16)),
  'icon-key-extendUp': icon(16, 16, set('chevrons-up', 'black', S16)),
  'icon-key-extendDown': icon(16, 16, set('chevrons-down', 'black', S16)),
  'icon-key-up': icon(16, 16, set('arrow-up', 'black', S16)),
  'icon-key-down': icon(16, 16, set('arrow-down', 'black', S16)),
  'icon-key-quickDelete': icon(16, 16, set('backspace', 'black', S16)),
  'icon-a-Property1suoxiao': icon(16, 16, set('zoom-out', 'black', S16)),
  'icon-a-Property1fangda': icon(16, 16, set('zoom-in', 'black', S16)),
  'icon-a-Property1foucsMode': icon(16, 16, set('maximize', 'black', S16)),
  'icon-a-Property1siweidaotu3px': icon(16, 16, line('black', MIND_16)),
  'icon-a-Property1wuxuliebiao3px': icon(16, 16, set('list', 'black', S16)),
  'icon-yazhi': icon(16, 16, set('feather', 'black', S16)),
  'icon-zhengshi': icon(16, 16, set('file-typography', 'black', S16)),
  'icon-login_username': icon(16, 16, set('user', 'black', S16)),
  'icon-account': icon(16, 16, set('user-circle', 'black', S16)),
  'icon-strivo': icon(16, 16, line('black', CLOUD_16)),
  'icon-update1': icon(16, 16, set('circle-arrow-up', 'black', S16)),
  'icon-aboutus': icon(16, 16, set('info-circle', 'black', S16)),
  'icon-dailishezhi': icon(16, 16, set('network', 'black', S16)),
  'icon-editBar-upload': icon(16, 16, set('upload', 'black', S16)),
  'icon-editBar-download': icon(16, 16, set('download', 'black', S16)),
  'icon-editBar-done': icon(16, 16, set('circle-check', 'black', S16)),
} as const satisfies Readonly<Record<string, Drawing>>

/** Pictures of side menus: the cloud drive's and the personal centre's. */
export const PICTURES = {
  'cloud-sidebar-all': icon(18, 18, set('layout-grid', IDLE, S18)),
  'cloud-sidebar-all-active': icon(18, 18, full('layout-grid', CHOSEN, S18)),
  'cloud-sidebar-books': icon(18, 18, set('book-2', IDLE, S18)),
  'cloud-sidebar-books-active': icon(18, 18, full('book-2', CHOSEN, S18)),
  'cloud-sidebar-files': icon(18, 18, set('file-text', IDLE, S18)),
  'cloud-sidebar-files-active': icon(18, 18, full('file-text', CHOSEN, S18)),
  'cloud-sidebar-pics': icon(18, 18, set('photo', IDLE, S18)),
  'cloud-sidebar-pics-active': icon(18, 18, full('photo', CHOSEN, S18)),
  'person-account': icon(18, 18, set('user-circle', IDLE, S18)),
  'person-cloud': icon(18, 18, set('cloud', IDLE, S18)),
  'person-update': icon(18, 18, set('circle-arrow-up', IDLE, S18)),
  'person-other': icon(18, 18, set('settings', IDLE, S18)),
  'person-proxy': icon(18, 18, set('network', IDLE, S18)),
  'person-feedback': icon(18, 18, set('message-report', IDLE, S18)),
  'person-about': icon(18, 18, set('info-circle', IDLE, S18)),
} as const satisfies Readonly<Record<string, Drawing>>

/** The sheet of `MONTH_16`, filled; its figure is left out. */
function fullMonth(figure: string): Drawing {
  const sheet = 'M4 3h8a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2z'
  return icon(16, 16, face('black', sheet + figure), line('black', 'M5.5 2v2M10.5 2v2'))
}
