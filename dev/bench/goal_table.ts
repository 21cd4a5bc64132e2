import { cpus, loadavg } from 'node:os'
import { measureReference } from './reference.ts'

export interface Goal {
  readonly measure: string
  /** In `unit`; for a rate the least, otherwise the most. */
  readonly goal: number
  readonly unit: 'ms' | 'notes/s' | 'KB' | ''
}

export interface Row extends Goal {
  readonly value: number
  /** What the reference job took just then. */
  readonly reference: number
}

/** Collects figures beside their goals. */
export class GoalTable {
  private readonly rows: Row[] = []
  private readonly failures = new Map<string, string>()
  private reference = 0

  /** To be called before each group of measures: others may use the machine too. */
  async calibrate(): Promise<void> {
    this.reference = await measureReference()
  }

  add(measure: string, value: number, goal: number, unit: Goal['unit'] = 'ms'): void {
    const row = { measure, value, goal, unit, reference: this.reference }
    this.rows.push(row)
    process.send?.(row) // to the benchmark that has started this one
    console.error(`${measure}: ${format(value)} ${unit}`)
  }

  /** Of a benchmark that ran as a process of its own. */
  addRows(subject: string, rows: readonly Row[]): void {
    this.rows.push(...rows.map((row) => ({ ...row, measure: `${subject}: ${row.measure}` })))
  }

  addFailure(subject: string, reason: string): void {
    console.error(`${subject}: ${reason}`)
    this.failures.set(subject, reason)
    process.exitCode = 1
  }

  print(): void {
    console.log(
      `${cpus().length} processors, ${loadavg()[0]?.toFixed(0)} busy; figures grow with what others do meanwhile`,
    )
    const figures = this.rows.map(({ measure, value, goal, unit, reference }) => {
      const isRate = unit === 'notes/s'
      const isMet = isRate ? value >= goal : value <= goal
      const ratio = isRate ? (1000 / value / reference).toFixed(3) : (value / reference).toFixed(2)
      const row = { figure: `${format(value)} ${unit}`, goal: `${goal} ${unit}`, met: isMet ? 'yes' : 'NO' }
      return [measure, { ...row, 'of the reference job': unit === 'ms' || isRate ? ratio : '' }] as const
    })
    const failures = [...this.failures].map(([subject, figure]) => [subject, { figure, met: 'NO' }] as const)
    console.table(Object.fromEntries([...figures, ...failures]))
  }
}

const format = (value: number): string => value.toFixed(value < 10 ? 1 : 0)
