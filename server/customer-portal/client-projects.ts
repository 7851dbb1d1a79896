/*
 * Builds what a customer may see of their building projects. projectsOf finds the projects of the
 * customers a visitor stands for, and asClientProject gathers the claims, invoices, site records
 * and events of one project into a single view. Fields are picked by name throughout, so a new
 * field on a stored record stays out of the view until it is added here.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import { withheldOn } from '#contract/accounting/held-money.ts';
import type { ClientProject } from '#contract/customer-portal/mode-requests.ts';
import { sumBy } from '#contract/money.ts';
import { valueOfWork } from '#contract/teamwork/project-money.ts';
import { isOpenSnag } from '#contract/teamwork/project-site.ts';
import type { PROJECT_NEWS } from '#contract/teamwork/project-words.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { boqItems, claims, diaryEntries, projects, snags } from '#server/teamwork/projects/project-records.ts';
import { eventsOf, stagesOf, workFigures } from '#server/teamwork/projects/project-standing.ts';
import type { Person } from './visitors.ts';

/** The diary's notes and undecided variations are the contractor's own. */
const SHOWN_EVENTS: Partial<Record<string, keyof typeof PROJECT_NEWS>> = {
  created: 'Project set up',
  task: 'Work completed',
  claim: 'Certificate issued',
  snag: 'Defect recorded',
};

export const projectsOf = (context: TenantContext, { customerIds }: Person) =>
  projects.list(context, { customerId: { in: customerIds } });

/**
 * Takes the project as given and does not check whose it is, so the caller must have picked it for
 * this customer, for example through projectsOf.
 */
export function asClientProject(context: TenantContext, project: Stored<Project>): ClientProject {
  const { projectId, customerId } = project;
  // Both the certificates and the delivered quantities rest on these claims, so work in a claim
  // that is not certified does not show as delivered.
  const certified = claims.list(context, { projectId, status: 'certified' });
  const measured = certified.flatMap(({ lines = [] }) => lines);
  // Matched on customer as well as project, so an invoice on the same project made out to somebody
  // else is left out.
  const invoices = documents.list(context, { documentType: 'invoice', projectId, customerId }).filter(isInForce);
  // Money is converted at each invoice's own rate before adding. What was withheld is not counted
  // as received: 1,000 paid with 50 withheld at a rate of 2,500 adds 2,375,000. Events whose kind
  // has no title in SHOWN_EVENTS are dropped, and the rest are put in the reverse of the order
  // eventsOf gives.
  return {
    ...only(project, 'name', 'code', 'status', 'contractValue'),
    ...only(workFigures(context, project), 'percentComplete', 'openSnagCount'),
    invoiced: sumBy(invoices, ({ totalAmount, exchangeRate }) => totalAmount * exchangeRate),
    received: sumBy(invoices, (invoice) => (invoice.paidAmount - withheldOn(invoice)) * invoice.exchangeRate),
    stages: stagesOf(context, project),
    activity: eventsOf(context, project)
      .filter(({ kind }) => SHOWN_EVENTS[kind])
      .map(({ kind, at, text }) => ({ kind, at, title: SHOWN_EVENTS[kind], detail: text }))
      .toReversed(),
    deliverables: boqItems.list(context, { projectId }).map((item) => {
      // Adds up the item's lines over all certified claims, as a line holds just the quantity of
      // its own period.
      const quantityDelivered = sumBy(measured, (line) =>
        line.boqItemId === item.boqItemId ? line.quantityThisPeriod : 0,
      );
      // An item of 200 with 40 and 60 certified is at 50 percent. Without a quantity there is
      // nothing to divide by, so the answer is null and not 0. More than planned gives over 100.
      const percentDelivered = item.quantity ? (quantityDelivered / item.quantity) * 100 : null;
      // The amount is worked out from the item alone, so it does not change with the quantity
      // delivered.
      return {
        ...only(item, 'description', 'quantity', 'unit'),
        quantityDelivered,
        percentDelivered,
        amount: valueOfWork(item),
      };
    }),
    certificates: certified.map((claim) => ({
      ...only(
        claim,
        'certificateNo',
        'periodStart',
        'periodEnd',
        'certifiedAt',
        'status',
        'invoiceId',
        'invoiceReference',
      ),
      ...only(claim, 'grossThisPeriod', 'retentionAmount', 'vatAmount', 'whtAmount', 'netPayable'),
    })),
    openSnags: snags
      .list(context, { projectId })
      .filter(isOpenSnag)
      .map((snag) => only(snag, 'reference', 'severity', 'status', 'description', 'createdAt')),
    photos: diaryEntries
      .list(context, { projectId }, { orderBy: 'entryDate', descending: true })
      .flatMap(({ photos = [] }) => photos),
  };
}
