/** The time keeps codes in order, and the random end keeps apart those made in the same millisecond. */
export function vexlaGenSku(): string {
  const random = Array.from(crypto.getRandomValues(new Uint8Array(5)), (byte) => byte.toString(36)).join('');
  return `SKU-${Date.now().toString(36)}${random.slice(0, 6)}`.toUpperCase();
}

/** Twelve random digits and the check digit without which no scanner reads them. */
export function randomEan13(): string {
  const digits = Array.from({ length: 12 }, () => Math.floor(Math.random() * 10));
  const weighted = digits.reduce((sum, digit, place) => sum + digit * (place % 2 === 0 ? 1 : 3), 0);
  return digits.join('') + String((10 - (weighted % 10)) % 10);
}
