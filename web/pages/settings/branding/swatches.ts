/**
 * Nine preset colours, as lower-case six-digit hex strings in fixed order.
 */
export const SWATCHES = [
  '#408dfb',
  '#1b2e5a',
  '#0f766e',
  '#169956',
  '#b8860b',
  '#ea580c',
  '#d4273b',
  '#7c3aed',
  '#111111',
];
