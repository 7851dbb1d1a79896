import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';

/**
 * What another module lets its members do with documents, though they don't hold Accounting. Each module registers its
 * own share while the server loads; whatever none has registered is refused.
 */
interface Share {
  /** Reading this document, and sending it. */
  owns?: (context: MemberContext, invoiceId: string) => boolean;
  /** Adding this document. */
  adds?: (context: MemberContext, input: DocumentInput) => boolean;
  /** The account of this document, whoever sends it, where it names none. */
  accountOf?: (input: DocumentInput) => string | undefined;
  /** Documents that the module books in its own way, whoever sends them. */
  books?: {
    modules: readonly ModuleKey[];
    fits: (input: DocumentInput) => boolean;
    book: (context: MemberContext, input: DocumentInput) => AccountingDocument;
  };
  /** The documents that somebody without a reading module may list. Nothing for whom this module has no answer. */
  lists?: (context: MemberContext, documentType: string | undefined) => ((document: Listed) => boolean) | undefined;
  /** Adds what the module knows of listed documents. */
  tells?: (context: MemberContext, listed: AccountingDocument[]) => AccountingDocument[];
}

type Listed = Pick<AccountingDocument, 'invoiceId' | 'referenceNumber'>;

const shares: Share[] = [];

export function shareDocuments(share: Share): void {
  shares.push(share);
}

export const withFactsOfOthers = (context: MemberContext, listed: AccountingDocument[]): AccountingDocument[] =>
  shares.reduce((documents, { tells }) => tells?.(context, documents) ?? documents, listed);

export const ownsDocument = (context: MemberContext, invoiceId: string): boolean =>
  shares.some(({ owns }) => owns?.(context, invoiceId));

export const mayAddDocument = (context: MemberContext, input: DocumentInput): boolean =>
  shares.some(({ adds }) => adds?.(context, input));

export function withOwnAccount(input: DocumentInput): DocumentInput {
  const accountCode = input.accountCode || shares.map(({ accountOf }) => accountOf?.(input)).find(Boolean);
  return accountCode ? { ...input, accountCode } : input;
}

export const bookedApart = (input: DocumentInput): Share['books'] =>
  shares.find(({ books }) => books?.fits(input))?.books;

export function listedForOthers(
  context: MemberContext,
  documentType: string | undefined,
): (document: Listed) => boolean {
  for (const { lists } of shares) {
    const isListed = lists?.(context, documentType);
    if (isListed) return isListed;
  }
  requireModule(context, ['accounting']);
  return () => true;
}
