import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentReference, invoiceNumbering } from '#contract/accounting/invoice-numbering.ts';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { toast } from '#ui/feedback/toast.tsx';

/** The number that the next invoice is likely to get; empty when the company keeps no counter. */
export function buildTenantInvoiceReference(issueDate: string): string {
  const { prefix, nextNumber } = invoiceNumbering(tenantSettings.data ?? {});
  return nextNumber === null ? '' : documentReference(prefix, issueDate || today(), nextNumber);
}

/** Moves the counter past the number that the invoice was really stored under, unless the server already has. */
export async function followStoredReference({ referenceNumber }: AccountingDocument): Promise<void> {
  const before = invoiceNumbering(tenantSettings.data ?? {});
  if (before.nextNumber === null || !before.autoIncrement) return;
  const next = Number(/\d+$/.exec(referenceNumber)?.[0] ?? before.nextNumber) + 1;
  const counters = { invoiceNextNumber: next, 'inv-next-number': next };
  tenantSettings.update((settings) => ({ ...settings, ...counters }));

  const stored = await tenantSettings.reload();
  if (stored.ok && (invoiceNumbering(stored.data).nextNumber ?? next) >= next) return;
  if (stored.ok && (await saveTenantSettings(counters)).ok) return;
  toast(
    lang(
      `${referenceNumber} was saved, but the next invoice number could not be updated.`,
      `${referenceNumber} imehifadhiwa, lakini namba ya ankara inayofuata haikusasishwa.`,
    ),
    'warning',
  );
}
