// Reals and prices as texts.

/** Reals always show a decimal: 2 gives "2.0". */
export function formatReal(value: number): string {
  return Number.isInteger(value) ? value.toFixed(1) : String(value);
}

/** Prices come in fen: 600 gives "6.0". */
export function formatPrice(fen: number): string {
  return formatReal(fen / 100);
}
