import { computed } from 'vue'
import { NOTE_TYPE } from '../../../base/constants.ts'
import { NOTE_SORT_OPTIONS, NOTE_TYPE_FILTER } from '../../shared/main_config/main.config.ts'
import type { NoteOrder } from '../state/list_order.ts'
import { noteListState } from '../state/list_values.ts'

/** The kinds by which the bin can be narrowed: no flags and locks, and mixture notes only where devices know them. */
export const typeChoices = computed(() =>
  NOTE_TYPE_FILTER.filter(
    ({ value }) => value >= 0 && (value !== Number(NOTE_TYPE.MIXTURE) || noteListState.supportMixNote),
  ),
)

export const SORT_CHOICES = NOTE_SORT_OPTIONS

/** Each choice of a sort turns the order round. */
export const nextOrder = ({ sortOrder }: Pick<NoteOrder, 'sortOrder'>): number => (sortOrder === 1 ? 0 : 1)
export const orderIcon = ({ sortOrder }: Pick<NoteOrder, 'sortOrder'>) =>
  sortOrder === 1 ? 'SVG_sortDesc' : 'SVG_sortAsc'
