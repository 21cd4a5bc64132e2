/** Orders records by a number of theirs; those without one, or with 0, come last in either order. */
export function byNumber(field: string, order: string): (one: object, other: object) => number {
  const numberOf = (record: object) => Number((record as Record<string, unknown>)[field]) || 0
  return (one, other) => {
    const [a, b] = [numberOf(one), numberOf(other)]
    if (!a || !b) return Number(!a) - Number(!b)
    return order === 'asc' ? a - b : b - a
  }
}
