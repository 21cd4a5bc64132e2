/*
 * Draws the calendar's entries with FullCalendar and turns clicks on the grid into selected days,
 * new items and overflow lists. The grid pulls its data: rendering, turning or redrawing asks
 * `fetch`, which reads the shared calendar state, has the records made into entries and gives the
 * grid those that are kept. What a month cell cannot hold is withheld and only counted, and the
 * link labels are corrected a frame later. The owner learns of entries and overflow links through
 * hooks. It has to call `turn`, `redraw`, `resize` and `markDays` itself when state or size
 * changes, and `destroy` at the end.
 */
import { Calendar, type CalendarOptions, type EventInput, type MoreLinkArg } from '@fullcalendar/core'
import zhCn from '@fullcalendar/core/locales/zh-cn'
import dayGridPlugin from '@fullcalendar/daygrid'
import interactionPlugin from '@fullcalendar/interaction'
import timeGridPlugin from '@fullcalendar/timegrid'
import { type VNode, h, render } from 'vue'
import { WEEKDAY_NAMES } from '../../../base/schedule/repeat_rule.ts'
import { daysBetween, localDay, shiftDay, weekday } from '../../../base/utils/local_days.ts'
import { noteListState } from '../../notes/state/list_values.ts'
import { MONTH_VIEW, calendarDataStatus as state, setSelectedDay } from '../calendar_state.ts'
import { trackDateSwitch } from '../pc_analytics.ts'
import { createFromGrid } from './calendar_edits.ts'
import { type CalendarEntry, entriesBetween, limitPerDay, touchesDay } from './calendar_entries.ts'
import EntryView from './entry_view.vue'

/**
 * The length of an item made by a click: one at 13:45 runs until 14:45.
 */
const HOUR_MS = 3_600_000
/** An entry's height with its margin, a month's day number, and what stands above the first week. */
const ROW_PX = 24
const DAY_NUMBER_PX = 30
const HEADERS_PX = 120

/**
 * `eventOrder` names the `rank` that `fetch` gives each entry, which keeps the list's own order in
 * the grid. With `lazyFetching` off, a turn to another period asks for its entries anew. With
 * `handleWindowResize` off, a new window size takes effect through `resize`.
 */
const SETTINGS: CalendarOptions = {
  plugins: [dayGridPlugin, timeGridPlugin, interactionPlugin],
  locale: zhCn,
  firstDay: 1,
  headerToolbar: false,
  height: '100%',
  fixedWeekCount: false,
  handleWindowResize: false,
  lazyFetching: false,
  slotDuration: '00:30',
  snapDuration: '00:15',
  slotLabelFormat: { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' },
  scrollTimeReset: false,
  nowIndicator: true,
  allDayText: '全天',
  slotEventOverlap: false,
  eventDisplay: 'block',
  // The entries write their time themselves; the grid would make a formatter for each.
  displayEventTime: false,
  eventMinHeight: 10,
  eventShortHeight: 20,
  eventOrder: 'rank',
  selectable: true,
  selectMirror: true,
  views: {
    // A selection replaces the element under the pointer, and the browser then sends no dblclick.
    dayGridMonth: { dayMaxEvents: true, selectable: false },
    timeGridWeek: { dayMaxEvents: 2, eventMaxStack: 2 },
    timeGridDay: { dayMaxEvents: 6, eventMaxStack: 12 },
  },
}

/**
 * `link` is the link's rectangle at the moment of the click and does not follow later scrolling.
 * `contains` is a test and not a list, so it can be applied to the entries of a later fetch too.
 */
export interface Overflow {
  readonly day: string
  readonly link: DOMRect
  readonly contains: (entry: CalendarEntry) => boolean
}

/**
 * `onEntries` gets each fetch in full, with the entries that the grid is not given. `isMarked` is
 * asked whenever the grid builds an entry's content.
 */
interface GridHooks {
  readonly onEntries: (entries: readonly CalendarEntry[]) => void
  readonly onOverflow: (overflow: Overflow) => void
  readonly isMarked: (entry: CalendarEntry) => boolean
}

/** The month, week and day grids. They show what the calendar's state says. */
export class CalendarGrid {
  private readonly root: HTMLElement
  private readonly hooks: GridHooks
  private readonly calendar: Calendar
  /** How many entries each day has beyond those that the grid was given. */
  private withheld: ReadonlyMap<string, number> = new Map()
  /**
   * The frame in which the labels will be corrected. Before the first request it is 0, which
   * cancels nothing.
   */
  private labelFrame = 0

  /**
   * The hooks have to be set before the calendar is rendered, because rendering fetches and so
   * calls `onEntries`.
   */
  constructor(root: HTMLElement, hooks: GridHooks) {
    this.root = root
    this.hooks = hooks
    this.calendar = new Calendar(root, {
      ...SETTINGS,
      initialView: state.calendarView.val,
      initialDate: state.shownDay,
      // The grid's `end` is exclusive: a week from 2 March asks for 2026-03-02 and 2026-03-09.
      events: ({ start, end }, answer) => answer(this.fetch(localDay(start), localDay(end))),
      eventContent: ({ event, view }) => {
        // The element drawn while a stretch of time is being selected carries no entry and gets an
        // empty box.
        const entry = entryOf(event)
        const inTimeGrid = view.type !== MONTH_VIEW.val && !event.allDay
        return nodes(entry ? h(EntryView, { entry, inTimeGrid, isMarked: hooks.isMarked(entry) }) : h('div'))
      },
      dayCellContent: ({ date, view }) => (view.type === MONTH_VIEW.val ? String(date.getDate()) : ''),
      // `dow` counts Sunday as 0, and `at(-1)` then takes the last name, so the names have to run
      // from Monday to Sunday.
      dayHeaderContent: ({ date, dow, view }) =>
        view.type === MONTH_VIEW.val
          ? `周${WEEKDAY_NAMES.at(dow - 1)}`
          : nodes(
              h('div', [`周${WEEKDAY_NAMES[weekday(date) - 1]}`, h('time', { class: 'day-number' }, date.getDate())]),
            ),
      // `num` counts only what the grid was given and could not show. It is kept in `data-hidden`,
      // so that the label can be worked out again from the same number.
      moreLinkContent: ({ num }) => {
        this.labelSoon()
        return nodes(h('span', { 'data-hidden': num }, `还有${num}项`))
      },
      // In a month the count may lack withheld entries, and `labelSoon` corrects the label's text
      // but not this hint, so there is none.
      moreLinkHint: (num) => (state.calendarView === MONTH_VIEW ? '' : `还有${num}项`),
      moreLinkClick: (link) => {
        this.openOverflow(link)
        // Any answer but a view's name keeps the grid from opening its own list, which lacks the withheld entries.
        return true as never
      },
      // Reached from the week and day grids, since the month has `selectable` off.
      select: ({ start }) => selectDay(start),
      dateClick: ({ date, allDay }) => {
        const slot = { start: date.getTime(), end: date.getTime() + HOUR_MS, configTime: !allDay }
        if (state.calendarView !== MONTH_VIEW) createFromGrid(localDay(date), slot)
        else selectDay(date)
      },
    })
    // `markDays` looks for cells in the document, so the grid has to be rendered first.
    this.calendar.render()
    this.markDays()
  }

  /** Turns to the state's view and period; false when they are shown already. */
  turn(): boolean {
    // `currentEnd` is exclusive, and the neighbouring months' days in the grid do not count as
    // shown: with March open, 31 March changes nothing while 1 April turns the page. On false
    // nothing has been fetched.
    const { type, currentStart, currentEnd } = this.calendar.view
    const { calendarView, shownDay } = state
    if (type === calendarView.val && localDay(currentStart) <= shownDay && shownDay < localDay(currentEnd)) return false
    this.calendar.changeView(calendarView.val, shownDay)
    // Only another kind of view scrolls to the present; going from week to week leaves the hours
    // where they were.
    if (type !== calendarView.val) this.scrollToNow()
    return true
  }

  /**
   * The mark sits on the grid's own elements, so it has to be set again after a turn has replaced
   * them.
   */
  markDays(): void {
    for (const cell of this.root.querySelectorAll<HTMLElement>('[data-date]'))
      cell.toggleAttribute('data-selected', cell.dataset['date'] === state.selectedDay)
  }

  /**
   * Leaves some of the past in sight: at 15:40 the grid starts at 13:00, and before 02:00 at
   * midnight.
   */
  scrollToNow = (): void => this.calendar.scrollToTime({ hours: Math.max(0, new Date().getHours() - 2) })
  redraw = (): void => this.calendar.refetchEvents()
  resize = (): void => this.calendar.updateSize()
  unselect = (): void => this.calendar.unselect()

  destroy(): void {
    // Otherwise a pending label frame would still run after the grid is gone.
    cancelAnimationFrame(this.labelFrame)
    this.calendar.destroy()
  }

  /**
   * Answers for the days from `first` up to but not including `after`. It also replaces
   * `withheld`, on which the labels depend.
   */
  private fetch(first: string, after: string): EventInput[] {
    const records = {
      events: state.showEvents ? state.localSchedules : [],
      todos: state.showTasks ? state.periodDueTodos : [],
      notes: state.showNotes ? noteListState.noteList : [],
    }
    // entriesBetween includes its last day, so the exclusive end is moved back by one.
    const entries = entriesBetween(first, shiftDay(after, -1), records, Date.now())
    const days = Array.from({ length: daysBetween(first, after) }, (_, place) => shiftDay(first, place))
    // Six weeks give 42 days and so six rows. In a window 870 pixels high with five weeks, (870 -
    // 120) / 5 - 30 leaves 120 pixels, which is five rows, and the limit is 6. The week and day
    // views withhold nothing.
    const limit = state.calendarView === MONTH_VIEW ? rowsOfCell(days.length / 7) : Infinity
    const { kept, withheld } = limitPerDay(entries, days, limit)
    this.withheld = withheld
    this.hooks.onEntries(entries)
    this.labelSoon()
    // The grid lays out by `drawnEnd`, so a short entry gets a readable height while `entry` keeps
    // its true end. Fields the grid does not know, `entry` among them, come back in
    // `extendedProps`.
    return kept.map((entry, rank) => ({ start: entry.start, end: entry.drawnEnd, allDay: entry.allDay, rank, entry }))
  }

  /** The grid does not tell an overflow link its day, so the withheld entries are added once the link is in its cell. */
  private labelSoon(): void {
    // Each link asks for this while it is drawn; cancelling the earlier request leaves one pass
    // for all of them.
    cancelAnimationFrame(this.labelFrame)
    this.labelFrame = requestAnimationFrame(() => {
      for (const label of this.root.querySelectorAll<HTMLElement>('[data-hidden]')) {
        const day = label.closest<HTMLElement>('[data-date]')?.dataset['date'] ?? ''
        // With 3 hidden by the grid and 10 withheld the label says 13. `data-hidden` itself stays
        // 3, so a second pass does not add the 10 again.
        label.textContent = `还有${Number(label.dataset['hidden']) + (this.withheld.get(day) ?? 0)}项`
      }
    })
  }

  /**
   * A click without an element as its target falls back to the root, and one outside any dated
   * cell to the selected day.
   */
  private openOverflow({ jsEvent, allSegs }: MoreLinkArg): void {
    const link = jsEvent.target instanceof Element ? jsEvent.target : this.root
    const day = link.closest<HTMLElement>('[data-date]')?.dataset['date'] ?? state.selectedDay
    const listed = new Set(allSegs.map(({ event }) => entryOf(event)).map((entry) => entry && keyOf(entry)))
    // A month's list takes whatever touches the day, since the grid knows nothing of the withheld
    // entries. In the other views a link stands for particular entries, and just those are listed.
    const contains =
      state.calendarView === MONTH_VIEW ? touchesDay(day) : (entry: CalendarEntry) => listed.has(keyOf(entry))
    // In a week the selected day stays as it was.
    if (state.calendarView.val !== 'timeGridWeek') setSelectedDay(day)
    this.hooks.onOverflow({ day, link: link.getBoundingClientRect(), contains })
  }
}

/** One more than a month's cell can hold, so that its link to the rest is drawn. */
const rowsOfCell = (weeks: number): number =>
  Math.floor(((window.innerHeight - HEADERS_PX) / weeks - DAY_NUMBER_PX) / ROW_PX) + 1

/**
 * The day tells the occurrences of one series apart, and the type keeps equal ids of different
 * kinds from meeting.
 */
export function keyOf({ dataType, record, day }: CalendarEntry): string {
  return `${dataType} ${day} ${dataType === 'note' ? record.noteId : dataType === 'thing' ? record.id : record.uuid}`
}

/** The placeholder of a selection has none. */
const entryOf = (event: { extendedProps: Record<string, unknown> }) =>
  event.extendedProps['entry'] as CalendarEntry | undefined

/**
 * Copies the child nodes into an array, because `childNodes` is live and would shrink as the grid
 * moves them into its cells.
 */
function nodes(content: VNode): { domNodes: Node[] } {
  const holder = document.createElement('div')
  render(content, holder)
  return { domNodes: [...holder.childNodes] }
}

function selectDay(date: Date): void {
  setSelectedDay(localDay(date))
  trackDateSwitch('date_select', state.calendarView.val)
}
