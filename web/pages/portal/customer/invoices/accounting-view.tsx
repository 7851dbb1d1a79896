/*
 * Draws the accounting mode of the customer portal in four tabs, all fed by the one `account`
 * resource. `View` waits for that resource and hands its value to the panels, while the two tables
 * take their rows from `account` itself through `partOf`. The dashboard shows totals and short
 * previews whose links move to another tab or mode by writing the shared signals `openTab` and
 * `openMode`. Paying and opening a document go through modules that are imported when first asked
 * for. Case details come from a second resource, `legalSummary`, and are drawn if the client is
 * offered the attorneys mode.
 */
import {
  CalendarClock,
  CircleCheck,
  FileText,
  History,
  House,
  PartyPopper,
  PiggyBank,
  ReceiptText,
  Wallet,
} from 'lucide-preact';
import { sourceMethod } from '#contract/accounting/payment-source.ts';
import type { LegalSummary } from '#contract/customer-portal/case-requests.ts';
import type { PortalInvoice, PortalPayment } from '#contract/customer-portal/invoice-requests.ts';
import { counted, inWords } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { methods } from '#features/instalments/schedule-terms.ts';
import { PortalTabs } from '#shell/portal/portal-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { legalSummary } from '../cases/case-data.ts';
import { CASE_WORDS, caseTitle, dated, isFinished } from '../cases/case-words.ts';
import { SharedDocuments } from '../cases/shared-documents.tsx';
import { access, openMode } from '../frame/modes.ts';
import { portal } from '../session/visit.ts';
import { openTab, showTab } from './accounting-tabs.ts';
import { type Account, account, pay } from './invoice-data.ts';
import {
  balanceOf,
  daysUntil,
  dueAmountOf,
  dueDayOf,
  fmtTsh,
  issueDayOf,
  numberOf,
  totalsOf,
} from './invoice-figures.ts';

/**
 * How many cases and how many invoices the dashboard previews. The rows are cut to this number
 * before they are drawn, and `ShortList` is told the same limit.
 */
const PREVIEWED = 3;
/**
 * An invoice due in 0 to 3 days gets the warning tone in the table; from 4 days on it is plain
 * information.
 */
const SOON_DAYS = 3;
/** Keeps a change of tab quick on a slow phone. */
const ROWS_AT_ONCE = 10;

/**
 * Keyed by the fiscal status in the receipts reply, with English first and Swahili second, the
 * same order that `lang` takes.
 */
const receiptStates = vocabulary<string>({
  verified: ['TRA Verified', 'Imethibitishwa na TRA'],
  submitted: ['Submitted to TRA', 'Imewasilishwa TRA'],
  prepared: ['Prepared', 'Imeandaliwa'],
  pending: ['Pending', 'Inasubiri'],
  failed: ['Failed', 'Imeshindwa'],
});

const showInvoices = () => showTab('invoices');
/**
 * The payment is passed from the payment history alone, so that the receipt carries that row's
 * date. Without it, `openDocument` looks for a payment on the invoice. If the import gives no
 * module, nothing opens.
 */
const show = async (kind: 'invoice' | 'receipt', invoiceId: string, payment?: PortalPayment) =>
  (await forDialog(import('./open-document.ts')))?.openDocument(kind, invoiceId, payment);
/**
 * The whole balance, not the part now due. A sale in instalments with 900,000 left and 300,000 due
 * shows 900,000 in this column, but asks for 300,000 when the customer pays.
 */
const owed = (invoice: PortalInvoice) => formatMoney(balanceOf(invoice), invoice.currencyCode);
/**
 * A function, like the other shared texts here, so that the language is read at each drawing and
 * not once when the module loads.
 */
const dueToday = () => lang('Due today', 'Inadaiwa leo');
/**
 * Undefined until the access reply has come, which hides the case sections just as a refusal does.
 * Both places that load `legalSummary` ask this first, so a client without that mode does not wait
 * on it here.
 */
const hasCases = () => access.data?.offered.includes('attorneys');
const nothingOwed = () => lang('No outstanding invoices', 'Hakuna ankara inayodaiwa');
/**
 * The text can serve as the key because `totalsOf` gives one text for each currency.
 */
const lines = (texts: string[]) => texts.map((text) => <div key={text}>{text}</div>);

/**
 * Needs an invoice with a due day, which `Dashboard` ensures by picking it with `dueDayOf`. With
 * 450,000 shillings due two days ago, `days` is -2 and the caption joins "TSh 450K" and "2d
 * overdue".
 */
function nextDueCaption(invoice: PortalInvoice): string {
  const days = daysUntil(dueDayOf(invoice));
  const short = fmtTsh(dueAmountOf(invoice), invoice.currencyCode);
  if (days < 0) return dotted(short, lang(`${-days}d overdue`, `imechelewa siku ${-days}`));
  return dotted(short, days === 0 ? dueToday() : lang(`in ${counted(days, 'day')}`, `baada ya siku ${days}`));
}

/**
 * Overdue is danger, today up to `SOON_DAYS` is warning, later is info. A day that lies 2 days
 * back gives -2 and reads "2 days overdue"; one 5 days ahead reads "Due in 5 days".
 */
function dueLook(invoice: PortalInvoice): BadgeLook {
  const day = dueDayOf(invoice);
  // Without a due day there is nothing to count from, so this must come before `daysUntil`. Such
  // an invoice is still owed and is labelled open, with no tone.
  if (!day) return { label: lang('Open', 'Inadaiwa') };
  const days = daysUntil(day);
  if (days < 0) return { label: lang(`${counted(-days, 'day')} overdue`, `Imechelewa siku ${-days}`), tone: 'danger' };
  return {
    label: days === 0 ? dueToday() : lang(`Due in ${counted(days, 'day')}`, `Baada ya siku ${days}`),
    tone: days <= SOON_DAYS ? 'warning' : 'info',
  };
}

/** Where the client's cases stand, beside what they owe. */
function CaseSummary({ matters = [], tasks = [] }: LegalSummary) {
  // Anything but a closed matter counts as active, including one whose status is missing.
  const active = matters.filter(({ status }) => status !== 'closed');
  const openTasks = tasks.filter((task) => !isFinished(task)).length;
  const showCases = () => (openMode.value = 'attorneys');
  // Tests all matters, not the active ones: a client whose cases are all closed still gets the
  // card, with its empty text, and one who never had a case gets no card.
  if (matters.length === 0) return null;
  return (
    <Card
      title={lang('My cases', 'Mashauri yangu')}
      description={dotted(
        lang(`${active.length} active`, `Zinazoendelea ${active.length}`),
        openTasks > 0 &&
          lang(
            `${counted(openTasks, 'task')} in hand`,
            `Kazi ${openTasks} ${openTasks === 1 ? 'inafanyika' : 'zinafanyika'}`,
          ),
      )}
      actions={
        <Button variant="link" onClick={showCases}>
          {lang('View cases', 'Ona mashauri')}
        </Button>
      }
    >
      <ShortList most={PREVIEWED} empty={lang('No case is open now.', 'Hakuna shauri linaloendelea sasa.')}>
        {active.slice(0, PREVIEWED).map((matter) => (
          <Item
            key={matter.matterId}
            title={caseTitle(matter)}
            detail={dotted(matter.matterNo, dated(CASE_WORDS.nextCourtDate(), matter.nextHearingAt))}
            trailing={typeof matter.progressPercent === 'number' && `${matter.progressPercent}%`}
            onClick={showCases}
          />
        ))}
      </ShortList>
    </Card>
  );
}

/**
 * The outstanding total adds whole balances, while the next due caption and the rows to pay use
 * the amount now due, so the figures may differ for a sale in instalments. Totals cover the full
 * lists, not just the previewed rows. Held money has its own card and is not taken off what is
 * owed.
 */
function Dashboard({ open, payments, held }: Account) {
  // `open` is sorted earliest first, so the first invoice with a due day is the next one. Those
  // without a day are passed over, and an overdue invoice counts as next.
  const next = open.find(dueDayOf);
  // False with three invoices or fewer, since the preview then shows them all and the card needs
  // no link.
  const viewAll = open.length > PREVIEWED && (
    <Button variant="link" onClick={showInvoices}>
      {lang(`View all ${open.length} invoices`, `Ona ankara zote ${open.length}`)}
    </Button>
  );
  return (
    <>
      <KpiStrip>
        <KpiCard
          label={lang('Outstanding', 'Deni')}
          icon={Wallet}
          tone="warning"
          value={lines(totalsOf(open, balanceOf))}
          caption={lang(
            `${counted(open.length, 'invoice')} due`,
            `Ankara ${open.length} ${open.length === 1 ? 'inadaiwa' : 'zinadaiwa'}`,
          )}
        />
        <KpiCard
          label={lang('Paid', 'Imelipwa')}
          icon={CircleCheck}
          tone="success"
          value={lines(totalsOf(payments, ({ amount }) => amount))}
          caption={lang(counted(payments.length, 'payment'), `Malipo ${payments.length}`)}
        />
        {held.length > 0 && (
          <KpiCard
            label={lang('Held for you', 'Pesa zako zilizoshikiliwa')}
            icon={PiggyBank}
            value={lines(totalsOf(held, ({ amount }) => amount))}
            caption={lang('To use on your invoices, or to be refunded', 'Za kulipia ankara zako, au kurudishiwa')}
          />
        )}
        <KpiCard
          label={lang('Next due', 'Inayofuata')}
          icon={CalendarClock}
          value={next && formatCalendarDate(dueDayOf(next))}
          caption={next ? nextDueCaption(next) : lang('No upcoming dues', 'Hakuna deni linalokuja')}
        />
      </KpiStrip>
      <Card title={lang('To pay', 'Za kulipa')} actions={viewAll}>
        <ShortList most={PREVIEWED} empty={nothingOwed()}>
          {open.slice(0, PREVIEWED).map((invoice) => (
            <Item
              key={invoice.invoiceId}
              title={numberOf(invoice)}
              detail={`${lang('Due', 'Mwisho')}: ${formatCalendarDate(dueDayOf(invoice)) || '—'}`}
              trailing={<strong>{formatMoney(dueAmountOf(invoice), invoice.currencyCode)}</strong>}
              onClick={showInvoices}
            />
          ))}
        </ShortList>
      </Card>
      {hasCases() && <Loaded resource={legalSummary}>{(summary) => <CaseSummary {...summary} />}</Loaded>}
    </>
  );
}

/**
 * The `open` argument decides between the empty state and the table and supplies no rows: those
 * are read from `account`, so the table follows the resource.
 */
function OpenInvoices({ open }: Account) {
  if (open.length === 0)
    return (
      <EmptyState icon={PartyPopper} title={lang('All caught up!', 'Umelipa zote!')}>
        {nothingOwed()}
      </EmptyState>
    );
  return (
    <RecordList<PortalInvoice>
      source={partOf(account, (loaded) => loaded.open)}
      rowKey={({ invoiceId }) => invoiceId}
      search={false}
      pageSize={ROWS_AT_ONCE}
      empty={nothingOwed()}
      columns={[
        textColumn(WORDS.invoice(), numberOf, {
          strong: true,
          // The narration comes first. `||` lets an empty one give way to the description, which
          // `??` would not.
          detail: (invoice) => dotted(invoice.counterpartyName, invoice.narration || invoice.description),
        }),
        dateColumn(lang('Due', 'Mwisho'), dueDayOf),
        { header: WORDS.balance(), cell: owed, strong: true },
        badgeColumn(WORDS.status(), dueLook),
        // A column, because a phone folds a row's actions into a menu.
        {
          header: '',
          // No amount is passed, so `pay` takes `dueAmountOf(invoice)`: the instalment where one
          // is set, or else the balance.
          cell: (invoice) => (
            <Button size="small" onClick={() => pay(invoice)}>
              {lang('Pay now', 'Lipa sasa')}
            </Button>
          ),
        },
      ]}
      onRowClick={pay}
      rowActions={(invoice) => [{ label: WORDS.view(), run: () => show('invoice', invoice.invoiceId) }]}
    />
  );
}

/**
 * Takes no arguments, since its rows come from `account`. They are already merged and sorted
 * newest first by `paymentHistory`, which also gives each row the `paymentId` used as its key. The
 * badge depends on the fiscal receipt id alone. The whole payment goes along to `show`, because
 * one invoice may have several payments and the receipt must be for the row that was chosen.
 */
function Payments() {
  return (
    <RecordList<PortalPayment>
      source={partOf(account, ({ payments }) => payments)}
      rowKey={({ paymentId }) => paymentId}
      search={false}
      pageSize={ROWS_AT_ONCE}
      empty={lang('No payments yet', 'Bado hakuna malipo')}
      columns={[
        textColumn(WORDS.invoice(), ({ invoiceNumber }) => invoiceNumber ?? WORDS.invoice(), { strong: true }),
        dateColumn(lang('Paid', 'Ililipwa'), ({ paidAt }) => paidAt),
        { header: WORDS.amount(), cell: ({ amount, currencyCode }) => formatMoney(amount, currencyCode), strong: true },
        textColumn(WORDS.method(), ({ paymentMethod }) =>
          paymentMethod ? inWords(methods.label(sourceMethod(paymentMethod))) : 'N/A',
        ),
        badgeColumn(WORDS.status(), ({ fiscalReceiptId }) => ({
          tone: 'success',
          label: fiscalReceiptId ? lang('Receipt Issued', 'Risiti Imetolewa') : lang('Completed', 'Imekamilika'),
        })),
      ]}
      rowActions={(payment) => [{ label: WORDS.receipt(), run: () => show('receipt', payment.invoiceId, payment) }]}
    />
  );
}

/**
 * Reads the same `legalSummary` as the case card on the dashboard. Without documents it draws
 * nothing, so the grid holds no empty card.
 */
function LegalDocuments() {
  return (
    <Loaded resource={legalSummary}>
      {({ documents = [] }) =>
        documents.length > 0 && (
          <Card title={lang('Legal documents', 'Nyaraka za kisheria')}>
            <SharedDocuments documents={documents} />
          </Card>
        )
      }
    </Loaded>
  );
}

/**
 * `newest` was sorted and cut to 20 when the account loaded. Giving its own length as `most` keeps
 * `ShortList` from cutting it again.
 */
function Documents({ newest }: Account) {
  // Receipts are a request of their own, apart from `account`, so the invoice card can be drawn
  // while they are still loading.
  const receipts = portal.useList('GET /portals/customer/receipts', 'receipts?');
  return (
    <Grid align="start">
      <Card title={lang('Invoices', 'Ankara')}>
        <ShortList most={newest.length} empty={lang('No invoices yet', 'Bado hakuna ankara')}>
          {newest.map((invoice) => (
            <Item
              key={invoice.invoiceId}
              title={numberOf(invoice)}
              detail={dotted(
                formatCalendarDate(issueDayOf(invoice)),
                formatMoney(invoice.totalAmount, invoice.currencyCode),
              )}
              onClick={() => show('invoice', invoice.invoiceId)}
            />
          ))}
        </ShortList>
      </Card>
      <Card title={lang('Fiscal receipts', 'Risiti za TRA')}>
        <Loaded resource={receipts}>
          {(rows) =>
            rows.length === 0 ? (
              <EmptyState compact>{lang('No fiscal receipts yet', 'Bado hakuna risiti za TRA')}</EmptyState>
            ) : (
              <ItemList>
                {rows.map((receipt) => (
                  <Item
                    key={receipt.invoiceId}
                    title={receipt.invoiceNumber ?? receipt.fiscalReceiptRecordId ?? '—'}
                    detail={dotted(
                      formatCalendarDate(receipt.fiscalSubmittedAt ?? receipt.createdAt),
                      inWords(receiptStates.label(receipt.fiscalizationStatus || 'verified')),
                    )}
                    onClick={() => show('receipt', receipt.invoiceId)}
                  />
                ))}
              </ItemList>
            )
          }
        </Loaded>
      </Card>
      {hasCases() && <LegalDocuments />}
    </Grid>
  );
}

/**
 * The panels are built inside `Loaded`, so they receive a loaded account and need no checks for
 * missing data. The tab ids are the values held by `openTab`: "dashboard" and "invoices" are also
 * written by `showTab`, so renaming one here means changing those calls too.
 */
export function View() {
  useFresh(account);
  return (
    <Loaded resource={account} failed={lang('Could not load your invoices', 'Imeshindwa kupakia ankara zako')}>
      {(loaded) => (
        <PortalTabs
          label={lang('Invoices', 'Ankara')}
          chosen={openTab}
          tabs={[
            { id: 'dashboard', icon: House, label: WORDS.dashboard(), panel: <Dashboard {...loaded} /> },
            {
              id: 'invoices',
              icon: ReceiptText,
              label: lang('Invoices & Payments', 'Ankara na Malipo'),
              count: loaded.open.length,
              panel: <OpenInvoices {...loaded} />,
            },
            { id: 'paid', icon: History, label: lang('Payment History', 'Historia ya Malipo'), panel: <Payments /> },
            { id: 'documents', icon: FileText, label: lang('Documents', 'Nyaraka'), panel: <Documents {...loaded} /> },
          ]}
        />
      )}
    </Loaded>
  );
}
