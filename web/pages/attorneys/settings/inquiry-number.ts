/** 0754 123 456, +255 0754 123 456 and 754123456 all give 255754123456. Another country's number keeps its code. */
export function normalizeAttWhatsappInput(typed: string): string {
  // A leading 00 goes after the other signs, so 00255… and +255… look alike from here on.
  const digits = typed.replaceAll(/\D/gu, '').replace(/^00/u, '');
  if (digits.startsWith('255')) return digits.replace(/^2550/u, '255');
  if (digits.startsWith('0')) return `255${digits.slice(1)}`;
  return digits.length === 9 ? `255${digits}` : digits;
}

/**
 * Empty passes too, which lets a saved number be cleared.
 */
export const isInquiryNumber = (number: string) => /^(?:255\d{9})?$/u.test(number);
