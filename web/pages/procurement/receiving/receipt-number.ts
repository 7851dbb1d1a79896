/** A receipt has no number of its own: `receipt_ab-12` is shown as GRN-AB12. */
export function receiptNumber(receiptId: string): string {
  const code = receiptId.replace(/^receipt[-_]/i, '').replaceAll(/[^a-z0-9]/gi, '');
  return code ? `GRN-${code.slice(0, 8).toUpperCase()}` : '—';
}
