/** The `sourceModule` of a task that asks a person to bring an invoice's receipt in by hand. */
export const CAPTURE_MODULE = 'tra_vfd';

export const MOST_CAPTURE_BYTES = 7 * 1024 * 1024;

/** 18:23:17 and 182317 give 182317; 18:23 gives 182300. Anything else is no time. */
export function receiptTime(typed: string): string | undefined {
  const digits = typed.replaceAll(/\D/g, '');
  return digits.length === 4 || digits.length === 6 ? digits.padEnd(6, '0') : undefined;
}

/** What the messages that carry a task's receipt are tracked under. */
export const receiptMessageKey = (taskId: string) => `fiscal-receipt-${taskId}`;
