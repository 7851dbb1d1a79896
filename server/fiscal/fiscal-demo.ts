/*
 * Fills a demo company with fiscal receipts in different states, on top of the invoices that
 * `invoicesDemo` makes first. It creates a device profile, then walks the invoices in force from
 * the far end of the list, preparing and submitting them, and last posts one receipt that belongs
 * to no invoice.
 */
import { randomUUID } from 'node:crypto';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { DeviceProfile } from '#contract/fiscal/device.ts';
import { invoicesDemo } from '#server/accounting/documents/invoices-demo.ts';
import { TEST_TINS } from '#server/outside/fiscal-device.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { receipts } from './receipts.ts';

export const fiscalDemo = defineDemo({
  name: 'fiscal-receipts',
  needs: [invoicesDemo],
  async fill({ api, context }) {
    const { profileId } = await api.post<DeviceProfile>('/api/tra-vfd/profiles', {
      provider: 'totalvfd',
      displayName: 'Head office VFD',
      businessName: 'Kilimanjaro Hardware Ltd',
      tin: '128-456-789',
      vrn: '40-031245-K',
      mobileNumber: '+255 754 100 200',
      credentials: { serial: '10TZ104872', apiKey: randomUUID() },
    });
    const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(
      '/api/accounting/invoices?documentType=invoice',
    );
    const issued = invoices.filter(isInForce);

    // The newest is left unprepared, the next is prepared, and the third meets an outage.
    for (const [age, { invoiceId, issueDate }] of [...issued.entries()].slice(1).toReversed()) {
      if (age === 2) await api.put(`/api/accounting/invoices/${invoiceId}`, { customerTin: TEST_TINS.outage });
      await api.post(`/api/payments/invoices/${invoiceId}/fiscalization/prepare`);
      const receiptRecordId = receipts.findBy(context, { invoiceId })?.receiptRecordId;
      if (age === 1 || !receiptRecordId) continue;
      // `ok` is looked at, so a submission that is refused leaves its receipt without the time set
      // below.
      const { ok } = await api.send('POST', `/api/tra-vfd/receipts/${receiptRecordId}/submit`);
      // Minutes run from 10 to 59 and so have two digits: age 3 gives 08:13, and so does age 53.
      if (ok) receipts.update(context, receiptRecordId, { submittedAt: `${issueDate}T08:${10 + (age % 50)}:00.000Z` });
    }

    // 20 bags at 17,500 make 350,000, and 18% tax of 63,000 brings the payment to 413,000.
    await api.post('/api/tra-vfd/receipts', {
      profileId,
      customerName: 'Mwajuma Said',
      lines: [{ description: 'Cement 42.5, 50 kg', quantity: 20, unitPrice: 17_500, taxRate: 0.18 }],
      payment: { paymentType: 'EMONEY', amount: 413_000, channel: 'MPESA', transactionReference: 'DLK7Q2M91X' },
    });
  },
});
