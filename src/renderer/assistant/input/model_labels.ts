/** How the model switch names models. */
import type { ModelSwitchOption } from '../models/model_options.ts'

export const modelLabel = ({ isOfficial, providerName, modelName, value }: ModelSwitchOption): string =>
  [isOfficial ? '' : providerName.trim(), modelName.trim() || value].filter(Boolean).join(' / ')

/** The cloud writes the rate as a number, with or without its sign, or as a discount in words. */
export function rateBadge(tokenRate: string): string {
  const rate = tokenRate.trim()
  if (/%|discount|折/i.test(rate)) return rate
  const factor = rate.replace(/^[x×]\s*|\s*[x×]$/gi, '') || '1'
  const number = Number(factor)
  return `x${Number.isFinite(number) ? (Number.isInteger(number) ? number.toFixed(1) : number) : factor}`
}
