/** What a colour means. `accent` is the tenant's brand; `highlight` is the purple of profit. */
export type Tone = 'neutral' | 'accent' | 'info' | 'success' | 'warning' | 'danger' | 'highlight';
