/** Unlike the stored form, this keeps a plus sign, and gives one to what can only be a foreign number. */
export function gatewayPhone(typed: string): string {
  const compact = typed.replaceAll(/[\s()-]/g, '');
  if (compact.startsWith('+')) return compact;
  if (compact.startsWith('00')) return `+${compact.slice(2)}`;
  const digits = compact.replaceAll(/\D/g, '');
  if (digits.startsWith('0')) return `255${digits.slice(1)}`;
  if (digits.startsWith('255')) return digits;
  return digits.length <= 9 ? `255${digits}` : `+${digits}`;
}
