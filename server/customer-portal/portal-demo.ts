/*
 * Fills the demo company with one person who is customer, project client, borrower, employee and
 * legal client at once. The fill step copies her phone and email from the existing legal client
 * into the records it creates, because the portal matches several kinds of record by contact. Most
 * records go in through the API, in an order where later calls use ids returned by earlier ones.
 * Her client, employee, matter and template are looked up by name, so the demos under needs have
 * to run first.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import type { DocJob } from '#contract/attorneys/shop/shop.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import type { BoqItem, Claim } from '#contract/teamwork/project-money.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { invoicesDemo } from '#server/accounting/documents/invoices-demo.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { clientsDemo } from '#server/attorneys/clients/clients-demo.ts';
import { clients, matters } from '#server/attorneys/firm-records.ts';
import { practiceDemo } from '#server/attorneys/practice-demo.ts';
import { docTemplates } from '#server/attorneys/shop/shop-records.ts';
import { fiscalDemo } from '#server/fiscal/fiscal-demo.ts';
import { clearingDemo } from '#server/fleet/clearing/clearing-demo.ts';
import { payAndTimeDemo } from '#server/hr-payroll/demo/pay-and-time-demo.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { lend, lendingDemo, repay } from '#server/microfinance/loans-demo.ts';
import { paymentsDemo } from '#server/payments/payments-demo.ts';
import { type DemoCompany, defineDemo } from '#server/platform/demo.ts';
import { projectsDemo } from '#server/teamwork/projects/projects-demo.ts';
import { visitorFor } from './visitors.ts';

/** A sales assistant of the company who is also its customer, client and borrower, so her portal shows every part. */
const PERSON = 'Asha Mrisho';

/**
 * A negative number gives a day in the past, so the demo's due and overdue items stay so whenever
 * it is filled.
 */
const inDays = (days: number) => addDays(today(), days);

/**
 * The invoices differ on purpose in state: one is six days overdue with 300,000 paid against a
 * line of 780,000, and the other two are not yet due.
 */
async function buyAndHire({ api }: DemoCompany, { customerId, displayName: customerName }: Customer) {
  // Extra fields are spread last, so they can also override the defaults above them.
  const sell = (description: string, unitPrice: number, dueDate: string, more: object = {}) =>
    api.post<AccountingDocument>('/api/accounting/invoices', {
      customerId,
      dueDate,
      status: 'sent',
      issueDate: inDays(-21),
      lines: [{ description, quantity: 1, unitPrice }],
      ...more,
    });
  const { invoiceId } = await sell('Roofing sheets and ridge caps', 780_000, inDays(-6));
  const payment = { paymentMethod: 'mobile_money', referenceNumber: 'DLK4M81QZ0' };
  await api.post('/api/payments/records', { ...payment, invoiceId, amount: 300_000 });
  await sell('Paint, brushes and rollers', 214_000, inDays(9));
  // The source module is what opens the manufacturing mode, since modesOf looks for an invoice
  // whose sourceModule starts with that word.
  await sell('Aggregate 3/4, two trips', 460_000, inDays(2), { sourceModule: 'manufacturing' });
  // The job's clientId holds the accounting customer id, which is the value fleetRecords matches
  // on.
  await api.post('/api/tarvolt360/clearing-jobs', {
    clientId: customerId,
    clientName: customerName,
    transportMode: 'sea',
    portPoint: 'Dar es Salaam',
    originPort: 'Yokohama',
    cargoDescription: 'Used saloon car',
    eta: inDays(-4),
  });
}

/**
 * The steps depend on each other: the item needs the project, the claim needs the item, and
 * certifying needs the claim. The figures agree as well, since 128 m2 at 50,000 makes the contract
 * value of 6,400,000.
 */
async function build({ api }: DemoCompany, { customerId, displayName: clientName }: Customer) {
  const { project } = await api.post<{ project: Project }>('/api/teamwork/projects', {
    customerId,
    clientName,
    name: 'Boundary wall at Mbezi Beach',
    code: 'MBZ-003',
    status: 'active',
    startDate: inDays(-20),
    endDate: inDays(15),
    contractValue: 6_400_000,
    retentionPercent: 10,
  });
  const path = `/api/teamwork/projects/${project.projectId}`;
  const { item } = await api.post<{ item: BoqItem }>(`${path}/boq`, {
    description: 'Block wall, 6 inches',
    unit: 'm2',
    quantity: 128,
    rate: 50_000,
  });
  // The claim covers 40 of the 128 m2, worth 2,000,000 at the item's rate, of which the ten
  // percent retention is 200,000.
  const { claim } = await api.post<{ claim: Claim }>(`${path}/claims`, {
    periodStart: inDays(-20),
    periodEnd: inDays(-6),
    lines: [{ boqItemId: item.boqItemId, quantityThisPeriod: 40 }],
  });
  await api.post(`/api/teamwork/claims/${claim.claimId}/certify`, { raiseInvoice: true });
}

async function borrow(company: DemoCompany, contact: { phone: string; email: string }) {
  // The name must be two words: a third would be dropped, and a single one would leave lastName
  // undefined.
  const [firstName, lastName] = PERSON.split(' ');
  const client = await company.api.post<Client>('/api/mf/clients', {
    firstName,
    lastName,
    gender: 'female',
    dateOfBirth: '1991-04-17',
    phoneNumber: contact.phone.slice(1),
    email: contact.email,
    employmentStatus: 'private_employee',
    occupation: 'Sales assistant',
    monthlyIncome: 600_000,
  });
  // The client is made active before the loan is asked for, and the repayment needs the loan that
  // lend returns.
  await company.api.put(`/api/mf/clients/${client.clientId}`, { status: 'active' });
  repay(company, await lend(company, client, ['Biashara', 900_000, 6, 70]));
}

async function instructLawyers({ api, context }: DemoCompany, submitterEmail: string) {
  const matter = matters.findBy(context, { title: `${PERSON} v Omari Chande` });
  // The clientVisible flag is what brings the paper into the portal, as publishedTo lists just the
  // documents that carry it.
  await api.post('/api/attorneys/documents/upload', {
    matterId: matter?.matterId,
    title: 'Survey plan of the plot',
    category: 'evidence',
    fileName: 'survey-plan.txt',
    contentType: 'text/plain',
    fileData: btoa('Plot 212, Mbezi Beach. The wall stands 2.4 metres inside the boundary.'),
    clientVisible: true,
  });
  // The portal finds this job by its mode, diy_download, and by the submitter's email, so both
  // must match what documentJobs looks for.
  const { jobId } = await api.post<DocJob>('/api/attorneys/doc-jobs', {
    submitterEmail,
    submitterName: PERSON,
    templateId: docTemplates.findBy(context, { title: 'Tenancy agreement' })?.templateId,
    mode: 'diy_download',
    answers: { partyName: PERSON, otherParty: 'Salum Kibwana', details: 'Two rooms at Mbezi Beach.' },
    disclaimerAck: true,
  });
  await api.post(`/api/attorneys/public/doc-jobs/${jobId}/checkout`, {
    tenantId: context.tenantId,
    email: submitterEmail,
    redirectUrl: `http://localhost/attorneys/public/?${new URLSearchParams({ job: jobId, tenantId: context.tenantId, email: submitterEmail })}`,
  });
}

async function work({ api }: DemoCompany, assignedToUserId: string | undefined) {
  // The tasks are posted one after another, each waiting for the last.
  for (const title of ['Call back the Tegeta quotations', 'Price tags for the paint shelf', 'Count the display stock'])
    await api.post('/api/teamwork/tasks', { title, assignedToUserId, status: 'completed' });
}

export const customerPortalDemo = defineDemo({
  name: 'customer-portal',
  needs: [
    invoicesDemo,
    fiscalDemo,
    clientsDemo,
    practiceDemo,
    payAndTimeDemo,
    lendingDemo,
    paymentsDemo,
    projectsDemo,
    clearingDemo,
  ],
  async fill(company) {
    const { api, context } = company;
    const { phone = '', email = '' } = clients.findBy(context, { displayName: PERSON }) ?? {};
    // The customer gets the same phone and email as the legal client, so that one contact leads to
    // both.
    const customer = await api.post<Customer>('/api/accounting/customers', { displayName: PERSON, phone, email });
    await buyAndHire(company, customer);
    await build(company, customer);
    await borrow(company, { phone, email });
    const employeeId = employees.findBy(context, { fullName: PERSON })?.employeeId;
    await api.put(`/api/hr-payroll/employees/${employeeId}`, { email });
    // The login comes after the email is set on the employee, and the userId it returns is needed
    // to assign the tasks.
    const { userId } = await api.post<Employee>(`/api/hr-payroll/employees/${employeeId}/portal-login`);
    await work(company, userId);
    await instructLawyers(company, email);

    visitorFor(context, { contact: email });
    // Besides the visitor known by email, up to two are made for customers known by id alone.
    for (const { customerId } of customers.list(context, {}, { limit: 2 })) visitorFor(context, { customerId });
  },
});
