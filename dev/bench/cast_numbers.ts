/** How the pictures of a measured cast are numbered: six squares, black for one. */
export const SQUARE_PX = 32
export const BITS = [0, 1, 2, 3, 4, 5]
export const ROUND = 64
