/*
 * Supplies the hostile names and the huge amount, and writes them into a company through its API.
 * Each name gets a full set of linked records: the ids returned for the customer, supplier, item
 * and job go into the documents and the candidate made after them, so the order of the calls
 * matters. The calls run one at a time, and a failed one ends the set-up.
 */
import { addCustomer, addDocument, addItem } from '#e2e/accounting/books.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { publishJob } from '#server/recruiting/sample-postings.ts';

/**
 * Each name is awkward in its own way. The markup throws an error if a page ever runs it, the
 * formula starts with an equals sign, and the unbroken one is 11 letters taken 22 times, 242 in a
 * row without a place to wrap.
 */
export const AWKWARD_NAMES = {
  markup: '<img src=planted onerror="throw 1"></td><script>throw 2</script>',
  quotes: `O'Neil "Best", Sons; \\ $& %s &amp;`,
  formula: '=HYPERLINK("http://evil.test","Pay")',
  rightToLeft: 'شركة النور للتجارة 12',
  unbroken: 'Kilimanjaro'.repeat(22),
};

export const HUGE_AMOUNT = 999_999_999_999;

/** Gives each name to a customer, a supplier, an item, an employee and a job, with documents for huge amounts. */
export async function addAwkwardRecords(company: SignedIn): Promise<void> {
  const { api } = company;
  for (const name of Object.values(AWKWARD_NAMES)) {
    const { customerId } = await addCustomer(company, name, { companyName: name, address: name });
    const { vendorId } = await api.post<{ vendorId: string }>('/api/accounting/vendors', { displayName: name });
    const prices = { sellingPrice: HUGE_AMOUNT, standardCost: HUGE_AMOUNT };
    // A stock of 2 lies under the reorder level of 5, so the item also counts as running low.
    const { itemId } = await addItem(company, { name, category: name, quantity: 2, reorderLevel: 5, ...prices });
    await api.post('/api/hr-payroll/employees', {
      fullName: name,
      department: name,
      jobTitle: name,
      baseSalary: HUGE_AMOUNT,
    });
    const job = await publishJob(api, { title: name, department: name, location: name, salaryMin: HUGE_AMOUNT });
    await api.post('/api/hr-payroll/candidates', { requisitionId: job.requisitionId, fullName: name });

    const line = { description: name, quantity: 1, unitPrice: HUGE_AMOUNT, taxRate: 0.18 };
    const sale = { customerId, customerName: name, notes: name, lines: [{ ...line, itemId }] };
    const { invoiceId } = await addDocument(company, sale);
    // Pays the price without its 18% tax, so a huge sum is both paid and still owing.
    await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: HUGE_AMOUNT });
    await addDocument(company, { ...sale, documentType: 'estimate' });
    // A bill carries the supplier's id in the field that a sale uses for the customer.
    await addDocument(company, { documentType: 'bill', customerId: vendorId, customerName: name, lines: [line] });
    await api.post('/api/procurement/purchase-orders', {
      supplierId: vendorId,
      supplierName: name,
      lines: [{ itemId, description: name, quantity: 1, unitCost: HUGE_AMOUNT }],
    });
  }
}
