/** What a colour means. `accent` is the tenant's brand; `highlight` is the purple of profit. */
export type Tone = 'neutral' | 'accent' | 'info' | 'success' | 'warning' | 'danger' | 'highlight';

/** A gain or nothing reads as good, a loss as bad. */
export function gainTone(amount: number) {
  return amount >= 0 ? 'success' : 'danger';
}
