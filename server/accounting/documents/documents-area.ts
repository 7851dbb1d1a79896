import { isInForce } from '#contract/accounting/document-status.ts';
import { type AccountingDocument, documentInput, type DocumentInput } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { laidOutOn } from '#contract/accounting/old-debts.ts';
import { inBoth } from '#contract/both-languages.ts';
import { formatDayFirst, today } from '#contract/calendar-day.ts';
import { inWords } from '#contract/wording.ts';
import { accounts } from '#server/ledger/accounts.ts';
import { requireFitCost } from '#server/ledger/cost-checks.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, inView, requireBranch, requireOpen, veiled } from '#server/platform/company/branch-scope.ts';
import { holdsModule, isCashierOf, requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { type CsvColumns, csvResponse } from '#server/platform/http/csv-response.ts';
import { LONG_LIST, LongList } from '#server/platform/long-list.ts';
import { reply, type RequestParts } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { statusLabel } from '#server/platform/status-words.ts';
import { customersNamed } from '../parties/party-books.ts';
import { adoptTypedCustomers } from '../parties/typed-customers.ts';
import { removeAttachments } from './attachments-area.ts';
import { isSale, requirePaidInMoney, requireSale, requireUnissued } from './cashiers.ts';
import { atBookedCosts } from './document-stock.ts';
import { documents, withCurrentStatus } from './document-store.ts';
import { findSums } from './document-sums.ts';
import { findDocuments, findInPortions, outsidePeriod, withLinkedNumber, withWhatIsLeft } from './find-documents.ts';
import { paymentTrash } from './payments.ts';
import { createDocument, restoreDocument, trashDocument, updateDocument } from './save-document.ts';
import {
  bookedApart,
  listedForOthers,
  mayAddDocument,
  ownsDocument,
  withFactsOfOthers,
  withOwnAccount,
} from './shared-documents.ts';

const READERS = ['dashboard', 'reporting', 'ai_cpa', 'tra_vfd', 'payments', 'procurement'] as const;

const CSV_COLUMNS: CsvColumns<AccountingDocument> = {
  [inBoth(['Number', 'Namba'])]: (document) => document.referenceNumber,
  [inBoth(['Type', 'Aina'])]: (document) => inWords(document.documentType),
  [inBoth(['Date', 'Tarehe'])]: (document) => formatDayFirst(document.issueDate),
  [inBoth(['Due date', 'Tarehe ya mwisho'])]: (document) => formatDayFirst(document.dueDate),
  [inBoth(['Name', 'Jina'])]: (document) => document.customerName,
  [inBoth(['Status', 'Hali'])]: ({ status }) => statusLabel(status),
  [inBoth(['Currency', 'Sarafu'])]: (document) => document.currencyCode,
  [inBoth(['Total', 'Jumla'])]: (document) => document.totalAmount,
  [inBoth(['Paid', 'Kilicholipwa'])]: (document) => document.paidAmount,
};

/** The ids that the member may read, when not all. Inventory reports on what suppliers are owed, and so reads the bills. */
function readableDocuments(context: MemberContext, wanted: string | undefined): string[] | undefined {
  const readsSales = isCashierOf(context, ['accounting', ...READERS]) && holdsModule(context, ['accounting']);
  const readsAll = !readsSales && holdsModule(context, ['accounting', ...READERS]);
  if (readsAll || (wanted === 'bill' && holdsModule(context, ['inventory']))) return undefined;
  if (readsSales && wanted) return isSale({ documentType: wanted }) ? undefined : [];
  if (readsSales) {
    return documents
      .listFields(context, ['invoiceId', 'documentType'])
      .filter(isSale)
      .map(({ invoiceId }) => invoiceId);
  }
  const isListed = listedForOthers(context, wanted);
  return documents
    .listFields(context, ['invoiceId', 'referenceNumber'])
    .filter(isListed)
    .map(({ invoiceId }) => invoiceId);
}

/** Procurement tells wages among the expenses by the names of their accounts, and leaves them out. */
function withAccountNames(context: MemberContext, costs: AccountingDocument[]) {
  const names = new Map(accounts.list(context).map(({ accountCode, name }) => [accountCode, name]));
  const named = (line: AccountingDocument['lines'][number]) => ({
    ...line,
    accountName: names.get(line.accountCode ?? ''),
  });
  return costs.map((document) => ({ ...document, lines: document.lines.map(named) }));
}

function presentDocument(context: MemberContext, document: AccountingDocument): AccountingDocument {
  const [presented = document] = atBookedCosts(context, [withCurrentStatus(document)]);
  return withLinkedNumber(context, withWhatIsLeft(context, presented));
}

/** Latest first. */
function listDocuments(context: MemberContext & RequestParts) {
  const { documentType, limit, offset, includeLines, format } = context.query;
  const day = today();
  const onlyIds = readableDocuments(context, documentType);

  function present(rows: readonly AccountingDocument[]) {
    const listed = withFactsOfOthers(
      context,
      rows.map((document) => withWhatIsLeft(context, withCurrentStatus(document, day))),
    );
    if (includeLines !== '0') {
      const isCost = documentType === 'expense' || documentType === 'bill';
      return isCost ? withAccountNames(context, listed) : atBookedCosts(context, listed);
    }
    const linked = limit ? listed.map((document) => withLinkedNumber(context, document)) : listed;
    // Nobody can ask for a confidential one alone.
    return linked.map((document) => {
      const { isConfidential, lines, laidOut = laidOutOn(lines) || undefined } = document;
      return isConfidential ? document : { ...document, lines: undefined, laidOut };
    });
  }

  const sums = onlyIds ? undefined : findSums(context, context.query);
  const all = sums ? undefined : findInPortions(context, context.query, onlyIds);
  if (all && format === 'csv') {
    const listed = (rows: readonly AccountingDocument[]) => rows.map((document) => withCurrentStatus(document, day));
    return csvResponse(all.portions().map(listed), CSV_COLUMNS);
  }
  if (all && all.total > LONG_LIST)
    return new LongList('invoices', all.portions().map(present), {
      total: all.total,
      offset: offset ? Number(offset) : undefined,
    });
  const { rows, total } = all
    ? { rows: [...all.portions()].flat(), total: all.total }
    : (sums ?? findDocuments(context, context.query, onlyIds));
  if (format === 'csv') return csvResponse([rows.map((document) => withCurrentStatus(document, day))], CSV_COLUMNS);
  return {
    invoices: present(rows),
    total,
    offset: offset ? Number(offset) : undefined,
    outside: outsidePeriod(context, context.query, onlyIds, total),
  };
}

/** A write reaches its own branch and, through its links, the documents of others. */
function withinScope(context: MemberContext, input: DocumentInput): DocumentInput {
  for (const id of [input.linkedDocumentId, input.convertedFromQuoteId]) {
    const linked = documents.find(context, id);
    if (!linked) continue;
    requireBranch(context, linked.branchId);
    requireOpen(context, documents, linked);
  }
  return input.branchId ? { ...input, branchId: requireBranch(context, input.branchId) } : input;
}

/** A draft may wait for its project. The refusal undoes the save. */
function withProjectIfCost(context: MemberContext, document: AccountingDocument): AccountingDocument {
  const isCost = (document.documentType === 'expense' && !isRefund(document)) || document.documentType === 'bill';
  if (isCost && isInForce(document)) requireFitCost(context, document.projectId);
  return document;
}

/** Without Accounting, a member adds only what their own module vouches for. */
function addDocument(context: MemberContext, input: DocumentInput): AccountingDocument {
  requirePaidInMoney(context, input);
  const apart = bookedApart(input);
  if (apart) {
    requireModule(context, apart.modules);
    requireSale(context, input, apart.modules);
    return apart.book(context, input);
  }
  if (!mayAddDocument(context, input)) {
    requireModule(context, ['accounting']);
    requireSale(context, input);
  }
  const first = input.origin_signature && documents.findBy(context, { origin_signature: input.origin_signature });
  if (first) return getInScope(context, documents, first.invoiceId);
  return withProjectIfCost(context, createDocument(context, withinScope(context, withOwnAccount(input))));
}

/** The fiscal receipts module may record its outcome on an invoice, and nothing else. */
function changeDocument(context: MemberContext, id: string, input: DocumentInput): AccountingDocument {
  const fields = Object.keys(input);
  const isFiscal = fields.every((field) => field.startsWith('fiscal'));
  const sendsOwn = fields.length === 1 && input.status === 'sent' && ownsDocument(context, id);
  if (!sendsOwn) requireModule(context, isFiscal ? ['accounting', 'tra_vfd'] : ['accounting']);
  const stored = getInScope(context, documents, id);
  if (!sendsOwn && !isFiscal) {
    requireUnissued(context, stored);
    requireSale(context, input);
    requirePaidInMoney(context, input);
  }
  const changed = updateDocument(context, stored, withinScope(context, input));
  return input.lines ? withProjectIfCost(context, changed) : changed;
}

function getTrashed(context: MemberContext, id: string): AccountingDocument {
  return requireOpen(context, documents, documents.findInTrash(context, id));
}

function deleteForGood(context: MemberContext, id: string): void {
  if (documents.find(context, id)) trashDocument(context, getInScope(context, documents, id));
  const { invoiceId } = getTrashed(context, id);
  for (const { trashId } of paymentTrash.list(context, { invoiceId })) paymentTrash.remove(context, trashId);
  removeAttachments(context, invoiceId);
  documents.remove(context, invoiceId);
}

export const documentsArea = defineArea({
  modules: ['accounting'],
  readModules: READERS,
  routes: [
    serve(
      'GET /accounting/invoices',
      { modules: ['accounting', 'manufacturing', 'inventory', ...READERS] },
      listDocuments,
    ),
    serve('GET /accounting/invoices/trash', { closedToCashiers: true }, (context) => ({
      invoices: inView(context, veiled(context, documents, documents.listTrash(context))).toSorted((first, second) =>
        second.updatedAt.localeCompare(first.updatedAt),
      ),
    })),
    serve('GET /accounting/invoices/:invoiceId', { modules: ['accounting', 'attorneys', ...READERS] }, (context) => {
      if (!ownsDocument(context, context.params.invoiceId)) requireModule(context, ['accounting', ...READERS]);
      const document = getInScope(context, documents, context.params.invoiceId);
      requireSale(context, document, ['accounting', 'attorneys', ...READERS]);
      return presentDocument(context, document);
    }),
    serve(
      'POST /accounting/invoices',
      { body: documentInput, modules: ['accounting', 'contract_farming', 'tarvolt360', 'manufacturing'] },
      (context) => reply(201, presentDocument(context, addDocument(context, context.body))),
    ),
    serve(
      'PUT /accounting/invoices/:invoiceId',
      { body: documentInput, modules: ['accounting', 'tra_vfd', 'attorneys'] },
      (context) => presentDocument(context, changeDocument(context, context.params.invoiceId, context.body)),
    ),
    serve('DELETE /accounting/invoices/:invoiceId', (context) => {
      requireUnissued(context, documents.find(context, context.params.invoiceId) ?? {});
      if (context.query.permanent === 'true') deleteForGood(context, context.params.invoiceId);
      else trashDocument(context, getInScope(context, documents, context.params.invoiceId));
      return { ok: true };
    }),
    serve('POST /accounting/invoices/:invoiceId/restore', { closedToCashiers: true }, (context) => {
      const { invoiceId, customerName } = restoreDocument(context, getTrashed(context, context.params.invoiceId));
      // Whom it names may have been entered meanwhile.
      adoptTypedCustomers(context, customersNamed(context, customerName.trim()));
      return documents.get(context, invoiceId);
    }),
  ],
});
