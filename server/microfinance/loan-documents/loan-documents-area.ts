/*
 * Generates the papers of a loan as plain text and keeps them. A request names a loan and a
 * document type; the loan is fetched in scope, fileOf gathers what is known about it, and generate
 * sets the template's text under a letterhead, stores it and logs it. Reading a document later
 * returns the stored text, so it keeps the figures of the moment it was made.
 */
import * as v from 'valibot';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { ANSWERABLE } from '#contract/microfinance/applications/application-requests.ts';
import {
  type GeneratedDocument,
  LOAN_DOCUMENT_TYPES,
  type LoanDocumentType,
} from '#contract/microfinance/loans/loan-document.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { logChange } from '../change-log.ts';
import { institutionName } from '../client-messages.ts';
import { presentLoan } from '../loans/loan-position.ts';
import { loans, payments, type StoredLoan } from '../loans/loan-records.ts';
import { clients, collateral, guarantors } from '../records.ts';
import { type LoanFile, TEMPLATES } from './templates.ts';
import { centred, RULE } from './typesetting.ts';

export const loanDocuments = defineCollection<GeneratedDocument & { loanId: string }, 'generatedDocId'>({
  name: 'mf-loan-documents',
  module: 'microfinance',
  noun: 'loan document',
  idField: 'generatedDocId',
  byBranch: true,
  indexes: ['loanId'],
});

/**
 * Payments must come in date order, because the receipt and the certificate take the last one as
 * the latest. Guarantors are narrowed to the ANSWERABLE statuses, so the others appear in no
 * document.
 */
function fileOf(context: MemberContext, loan: StoredLoan): LoanFile {
  const { loanId, applicationId } = loan;
  return {
    lender: institutionName(context),
    loan: presentLoan(context, loan),
    terms: loan.terms,
    lines: loan.lines,
    client: clients.get(context, loan.clientId),
    payments: payments.list(context, { loanId, status: 'confirmed' }, { orderBy: 'paymentDate' }),
    guarantors: guarantors.list(context, { applicationId, status: { in: ANSWERABLE } }),
    collateral: collateral.list(context, { applicationId }),
  };
}

function generate(context: MemberContext, loan: StoredLoan, documentType: LoanDocumentType) {
  const [title, swahiliTitle, write] = TEMPLATES[documentType];
  const file = fileOf(context, loan);
  const { address, phone } = companyOf(context);
  // Asking twice for the same document makes two, each with its own number.
  const documentNumber = nextNumber(context, 'LD-', 5);
  const generatedAt = now().toISOString();
  // Joined with single line breaks, so that the letterhead counts as one block when the blocks are
  // put together below.
  const letterhead = [
    centred(file.lender.toUpperCase(), address, phone),
    RULE,
    centred(title.toUpperCase(), swahiliTitle.toUpperCase(), `${documentNumber} · ${formatDayFirst(generatedAt)}`),
    RULE,
  ].join('\n');

  const { loanId, branchId, clientId } = loan;
  // Shared by the stored document and its log entry, so that the two agree. The branch comes from
  // the loan, and the document is later opened by its own scope.
  const head = { loanId, branchId, documentType, documentNumber, title, generatedAt };
  // The template may refuse, and it runs before the insert, so a refused document is not stored.
  // Empty blocks are dropped, and a blank line parts the rest.
  const saved = loanDocuments.insert(context, {
    ...head,
    content: [letterhead, ...write(file)].filter(Boolean).join('\n\n'),
  });
  // The log entry leaves out the text itself and adds the client.
  const after = { ...head, clientId, generatedDocId: saved.generatedDocId };
  logChange(context, loanDocuments, { action: 'created', after });
  return saved;
}

export const loanDocumentsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/loan-documents', (context) => {
      // Fetching the loan in scope comes first, so that its documents are not listed for a member
      // who may not see the loan.
      const { loanId } = getInScope(context, loans, context.query.loanId ?? '');
      return { documents: loanDocuments.list(context, { loanId }, { descending: true }) };
    }),
    serve('GET /mf/loan-documents/:generatedDocId', (context) =>
      getInScope(context, loanDocuments, context.params.generatedDocId),
    ),
    serve(
      'POST /mf/loan-documents/generate',
      { body: v.object({ loanId: v.string(), documentType: v.picklist(LOAN_DOCUMENT_TYPES) }) },
      (context) => generate(context, getInScope(context, loans, context.body.loanId), context.body.documentType),
    ),
  ],
});
