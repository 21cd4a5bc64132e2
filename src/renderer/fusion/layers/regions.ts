import { fieldsOf } from '../../../base/is_record.ts'
import type { MixturePage } from '../../../base/model/mixture_note_model.ts'
import { fieldsOfJson } from '../../../base/read_values.ts'
import type { FusionNoteInfo } from '../types.ts'
import { box, type LayerContext } from './layer_context.ts'

type Nimble = Readonly<Record<string, unknown>>

const nimblesOf = ({ nimbleInfoList }: MixturePage): Nimble[] =>
  Array.isArray(nimbleInfoList) ? nimbleInfoList.map(fieldsOf) : []

export const regionId = (temporaryId: unknown): string => `numble-${String(temporaryId)}`

/** The marked regions of a page. One whose place cannot be read is left out. */
export function regionLayer({ note: { sourceWidth }, page }: LayerContext): HTMLElement {
  const layer = box('nimble-container-layer')
  for (const { temporaryId, index, influence } of nimblesOf(page)) {
    const place = fieldsOfJson(influence)
    const top = sourceWidth * (Number(index ?? 0) + Number(place['top']))
    const height = sourceWidth * (Number(place['bottom']) - Number(place['top']))
    if (!Number.isFinite(top + height)) continue
    const region = box('nimble', { top: `${top}px`, width: `${sourceWidth}px`, height: `${height}px` })
    region.id = regionId(temporaryId)
    layer.append(region)
  }
  return layer
}

const nimbleMap = new Map<string, { nimble: Nimble; pageIndex: number }>()

/** On which page each marked region of the note lies. */
export const NimbleIndex = {
  initNimble({ pages }: FusionNoteInfo): void {
    nimbleMap.clear()
    for (const page of pages ?? [])
      for (const nimble of nimblesOf(page))
        nimbleMap.set(String(nimble['temporaryId']), { nimble, pageIndex: page.index })
  },
  getNimbleMap: () => nimbleMap,
  getNimble: (temporaryId: string | number) => nimbleMap.get(String(temporaryId)),
  destroy: (): void => nimbleMap.clear(),
}
