/*
 * Draws the dialog that shows one accounting document of whatever kind, with its lines, totals and
 * payments. The caller passes the copy it has and a `describe` function. `useCurrent` keeps the
 * newest copy in a signal, and each drawing hands that copy to `describe`, so facts and actions
 * follow it. Reads are driven by `booksVersion`: when it moves, the document is fetched again. The
 * lines have a loading state of their own, so the rest is drawn before they arrive.
 */
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { isInForce, isPayable } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentPayment } from '#contract/accounting/document.ts';
import { isOnlyWithheld } from '#contract/accounting/held-money.ts';
import { shownSettlement, shownTotals } from '#contract/accounting/shown-sums.ts';
import { fxSettlement } from '#contract/currencies.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { ResourceState } from '#core/requests/resource.ts';
import { customerFacingNotes } from '#documents/text/closing-texts.ts';
import { formatWithShillings } from '#features/currency/convert-amount.ts';
import { SettlementRow } from '#features/currency/settlement-row.tsx';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { booksVersion } from '../accounting-api.ts';
import { paymentMethodLabel } from '../cash-accounts/cash-accounts.ts';
import { documentBadge } from './document-columns.ts';
import { documentTypeLabel } from './document-labels.ts';
import { DocumentLines } from './document-lines.tsx';
import { fetchDocument } from './document-requests.ts';
import '#features/line-sheet/document-foot.css';

/** A kind of document, as far as its detail view differs from the others. */
export interface DetailDescription {
  id: string;
  /** The kind's name and the document's number unless said. */
  title?: string;
  /** Parties, dates and references, above the lines. */
  facts: OptionalItems<Fact>;
  /** False for delivery notes, packing slips and goods received notes. */
  withAmounts?: boolean;
  /** The first few are buttons, and the rest go into a menu. */
  actions?: OptionalItems<Action>;
  /**
   * `false` is allowed so that a caller can write `condition && action`; no button is drawn for
   * it.
   */
  primary?: Action | false;
  /** At the end, as attachments are. */
  more?: ComponentChildren;
}

function Totals({ document }: { document: AccountingDocument }) {
  const money = (amount: number) => formatMoney(amount, document.currencyCode);
  // Subtotal and tax come from `shownTotals`, and the paid, credited and held sums from
  // `shownSettlement`, while the total and the balance are taken from the document as they stand.
  const { subtotalAmount, taxAmount } = shownTotals(document, document.currencyCode);
  const settled = shownSettlement(document, document.currencyCode);
  // Decides every row below the total: a kind that is not payable, or a document not in force,
  // ends at its total. The credited and held rows must also be above zero.
  const isOwed = isPayable(document.documentType) && isInForce(document);
  return (
    <div class="document-totals">
      <Facts
        layout="rows"
        facts={[
          { label: lang('Subtotal', 'Jumla ndogo'), value: money(subtotalAmount) },
          { label: WORDS.tax(), value: money(taxAmount) },
          { label: WORDS.total(), value: formatWithShillings(document.totalAmount, document), strong: true },
          isOwed && {
            label: isOnlyWithheld(document) ? lang('Tax withheld', 'Kodi iliyozuiwa') : lang('Paid', 'Imelipwa'),
            value: money(settled.paidAmount),
          },
          isOwed &&
            document.creditedAmount > 0 && {
              label: lang('Credited', 'Imepunguzwa'),
              value: money(settled.creditedAmount),
            },
          isOwed &&
            settled.heldAmount > 0 && {
              label: lang('Credited beyond the debt', 'Krediti iliyozidi deni'),
              value: money(settled.heldAmount),
            },
          isOwed && { label: lang('Balance Due', 'Salio'), value: money(document.outstandingAmount), strong: true },
        ]}
      />
      <SettlementRow settlement={fxSettlement(document, document.documentType === 'invoice' ? 'in' : 'out')} />
    </div>
  );
}

function Payments({ document }: { document: AccountingDocument }) {
  // The columns ask for a currency, and each payment is shown in that of its document.
  const currency = () => document.currencyCode;
  // Doubles as the test for whether the column is drawn, since a sum of 0 is falsy. With payments
  // that withheld 0 and 30, `some` finds the second and the column appears for both; with 0 and 0
  // it is left out.
  const withheld = (payment: DocumentPayment) => payment.withholdingTaxAmount + payment.vatWithheldAmount;
  return (
    <Card title={lang('Payments', 'Malipo')} flush>
      <Table<DocumentPayment>
        cards
        rows={document.payments}
        columns={[
          dateColumn(WORDS.date(), (payment) => payment.paymentDate),
          textColumn(WORDS.method(), (payment) => paymentMethodLabel(payment.paymentMethod)),
          textColumn(WORDS.reference(), (payment) => payment.paymentReference),
          document.payments.some(withheld) &&
            amountColumn(lang('Tax withheld', 'Kodi iliyozuiwa'), withheld, { currency }),
          amountColumn(WORDS.amount(), (payment) => payment.amount, { currency }),
        ]}
      />
    </Card>
  );
}

/** Follows what is done to the document while its detail view is open. A listed one has its lines read first. */
function useCurrent(opened: AccountingDocument) {
  const current = useSignal(opened);
  // A confidential document counts as loaded even without lines, so opening it starts no read. Any
  // other that comes without lines starts as `loading`, which is what makes the effect below fetch
  // it.
  const lines = useSignal<ResourceState<unknown>>(
    opened.lines.length > 0 || opened.isConfidential ? { status: 'loaded', data: undefined } : { status: 'loading' },
  );
  // Reading `value` here redraws the dialog when the books change, and `read` keeps the version of
  // the drawing that it was made in.
  const version = booksVersion.value;
  const openedAt = useRef(version);

  async function read() {
    // Only a retry after a failure goes back to `loading`. Lines already on screen stay there
    // during a refresh, and if that refresh fails they are kept without an error.
    if (lines.peek().status === 'failed') lines.value = { status: 'loading' };
    const result = await fetchDocument(opened.invoiceId);
    // If the version went from 4 to 5 during the wait, this reply may predate the change and is
    // dropped; the effect for 5 makes a read of its own.
    if (result.ok && version === booksVersion.peek()) {
      current.value = result.data;
      lines.value = { status: 'loaded', data: undefined };
    } else if (!result.ok && lines.peek().status === 'loading') lines.value = { status: 'failed', failure: result };
  }

  useEffect(() => {
    // On the first run the version equals `openedAt`, so only a document still waiting for its
    // lines is read. A later version differs from it and leads to a read, whether or not the lines
    // are there.
    if (version !== openedAt.current || lines.peek().status === 'loading') void read();
  }, [version]);
  return { document: current.value, lines: { state: lines, reload: read } };
}

/** The detail view of every kind of document. `describe` is called while drawing. */
export function openDocumentDetail(
  opened: AccountingDocument,
  describe: (document: AccountingDocument, close: () => void) => DetailDescription,
): Promise<void> {
  return openDialog((close) => {
    const { document, lines } = useCurrent(opened);
    // `close` is wrapped so that whatever a caller passes to it, such as a click event, is not
    // handed on.
    const { id, title, facts, withAmounts = true, ...rest } = describe(document, () => close());
    // For a confidential document the actions, the primary button and `more` are dropped whatever
    // `describe` returned; its title and facts are still drawn.
    const { actions = [], primary, more }: Partial<DetailDescription> = document.isConfidential ? {} : rest;
    const { label, tone } = documentBadge(document);
    // The notes row shows this result and not the stored `notes`, and is left out when the result
    // is empty.
    const notes = customerFacingNotes(document.notes);
    // The primary button is drawn apart from `ActionButtons`, so it does not count towards the two
    // or three that stand inline.
    const footer = (
      <>
        <ActionButtons actions={actions} inline={isPhoneLayout.value ? 2 : 3} size="medium" />
        {primary && (
          <Button variant="primary" icon={primary.icon} onClick={primary.run}>
            {primary.label}
          </Button>
        )}
      </>
    );

    return (
      <Dialog
        id={id}
        size="large"
        title={title ?? `${documentTypeLabel(document.documentType)} ${document.referenceNumber}`}
        description={document.subject}
        actions={<Badge tone={tone}>{label}</Badge>}
        footer={footer}
      >
        <Stack>
          <Facts facts={facts} />
          <Card flush>
            <Loaded resource={lines}>{() => <DocumentLines document={document} withAmounts={withAmounts} />}</Loaded>
          </Card>
          <div class="document-foot">
            <div class="document-foot-fields">
              <Facts
                facts={[
                  notes && { label: WORDS.notes(), value: notes, wide: true },
                  document.termsAndConditions && {
                    label: lang('Terms & Conditions', 'Vigezo na Masharti'),
                    value: document.termsAndConditions,
                    wide: true,
                  },
                ]}
              />
            </div>
            {withAmounts && <Totals document={document} />}
          </div>
          {document.payments.length > 0 && <Payments document={document} />}
          {more}
        </Stack>
      </Dialog>
    );
  });
}
