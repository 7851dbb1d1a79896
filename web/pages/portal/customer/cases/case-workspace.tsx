/*
 * Shows one case in a wide drawer with a tab for each side of it. openCase opens the dialog,
 * Workspace loads the case by its id and passes it through withoutWithheld, and describeCase turns
 * the result into the drawer's name, badge and tabs. The tab contents are built from that single
 * reply, so they make no requests of their own to list proceedings, reports or invoices. Lists
 * missing from the reply count as empty, which is why the parts give them defaults when they take
 * the case apart. Changes start from buttons: a remark goes through writeToFirm and a payment
 * through pay.
 */
import type { ClientCase } from '#contract/customer-portal/case-requests.ts';
import type { PortalInvoice } from '#contract/customer-portal/invoice-requests.ts';
import { inOrder } from '#contract/in-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { statusWords } from '#features/business-overview/invoice-statuses.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { pay } from '../invoices/invoice-data.ts';
import { balanceOf, isPayable, numberOf } from '../invoices/invoice-figures.ts';
import { isStaffView, portal } from '../session/visit.ts';
import { withoutWithheld } from '../withheld-keys.ts';
import { authorOf, openProceeding, openReport } from './case-drawers.ts';
import { Activities, Appointments, badge, CaseProgress, Rows, Updates } from './case-lists.tsx';
import {
  CASE_WORDS,
  caseStatuses,
  caseTitle,
  dated,
  displayLabel,
  momentLabel,
  proceedingTitle,
} from './case-words.ts';
import { writeToFirm } from './message-dialog.tsx';
import { downloadDocument, SharedDocuments } from './shared-documents.tsx';

const NEXT_PROCEEDINGS = 3;
/**
 * A missing moment becomes an empty string, which parses to NaN, and NaN > now is false. Undated
 * proceedings and filings are therefore never ahead.
 */
const isAhead = (moment = '') => Date.parse(moment) > Date.now();

/**
 * Only the first reminder is used. The nested default covers a missing list, and an empty list
 * simply leaves reminder undefined.
 */
function ComingUp({ hearings = [], filings = [], upcomingReminders: [reminder] = [] }: ClientCase) {
  // A proceeding without a status counts as scheduled. The filter makes a new array, so the sort
  // that follows does not reorder the hearings of the loaded case, which other tabs also read.
  // Sorting has to come before slicing: with five proceedings ahead, the three soonest are kept,
  // not the first three received.
  const next = hearings
    .filter(({ status = 'scheduled', scheduledAt }) => status === 'scheduled' && isAhead(scheduledAt))
    .sort((first, second) => inOrder(first.scheduledAt, second.scheduledAt))
    .slice(0, NEXT_PROCEEDINGS);
  // A filed document has no deadline left to warn about, even if its due date is still ahead.
  // Unlike proceedings, deadlines are neither sorted nor cut to a number.
  const deadlines = filings.filter(({ dueAt, filedAt }) => !filedAt && isAhead(dueAt));
  // A reminder alone is enough to show the card; it then stands under an empty list.
  if (next.length + deadlines.length === 0 && !reminder) return null;
  return (
    <Card title={lang('Coming up', 'Yanayokuja')}>
      <ItemList>
        {next.map((hearing) => (
          <Item
            title={proceedingTitle(hearing)}
            detail={dotted(momentLabel(hearing.scheduledAt), displayLabel(hearing.venue))}
            trailing={badge({ label: CASE_WORDS.proceeding(), tone: 'info' })}
          />
        ))}
        {deadlines.map(({ title, dueAt }) => (
          <Item
            title={displayLabel(title)}
            detail={`${CASE_WORDS.due()} ${momentLabel(dueAt)}`}
            trailing={badge({ label: lang('Filing deadline', 'Mwisho wa kuwasilisha'), tone: 'warning' })}
          />
        ))}
      </ItemList>
      {reminder && (
        <p class="muted">{`${lang('We will remind you on', 'Tutakukumbusha')} ${momentLabel(reminder.sendAt)}.`}</p>
      )}
    </Card>
  );
}

function Remarks({ matterId, comments = [] }: ClientCase) {
  // One text serves as both the button's label and the title of the dialog it opens, so the two
  // cannot drift apart.
  const addRemark = lang('Add a remark', 'Ongeza maoni');
  return (
    <Card title={lang('Your remarks on progress', 'Maoni yako kuhusu maendeleo')}>
      <Rows
        empty={lang(
          'Tell your advocate what you think of the progress, or ask about the next step.',
          'Mweleze wakili wako maoni yako, au uliza kuhusu hatua inayofuata.',
        )}
      >
        {comments.map((comment) => {
          // The remark carries only ids and titles of its files. The content is requested when the
          // client clicks, through the same download as the Documents tab.
          const files = (comment.attachments ?? []).map(({ documentId, title }) => (
            <Button variant="link" size="small" onClick={() => downloadDocument(documentId)}>
              📎 {title || lang('File', 'Faili')}
            </Button>
          ));
          return (
            <Item
              title={dotted(authorOf(comment), formatCalendarDate(comment.createdAt))}
              detail={
                <>
                  {comment.body}
                  <Row>{files}</Row>
                </>
              }
            />
          );
        })}
      </Rows>
      {!isStaffView() && (
        <Row>
          <Button variant="primary" onClick={() => writeToFirm({ kind: 'matter', recordId: matterId }, addRemark)}>
            {addRemark}
          </Button>
        </Row>
      )}
    </Card>
  );
}

function Overview(matter: ClientCase) {
  // The figures are the lengths of the lists in the reply, so each agrees with what its tab is
  // given to show. The check on milestones further down keeps an empty card off the page.
  const { hearings = [], hearingReports = [], activities = [], documents = [], milestones = [] } = matter;
  return (
    <Stack>
      <Facts
        facts={[
          { label: CASE_WORDS.proceedings(), value: hearings.length },
          { label: WORDS.reports(), value: hearingReports.length },
          { label: CASE_WORDS.activities(), value: activities.length },
          { label: CASE_WORDS.documents(), value: documents.length },
        ]}
      />
      <Notice>
        {lang(
          'You can view everything on your case here. To change something, add a remark below or message your advocate.',
          'Unaweza kuona kila kitu kuhusu shauri lako hapa. Ili kubadili jambo, ongeza maoni hapa chini au mwandikie wakili wako.',
        )}
      </Notice>
      <ComingUp {...matter} />
      {milestones.length > 0 && (
        <Card>
          <CaseProgress {...matter} />
        </Card>
      )}
      <Remarks {...matter} />
    </Stack>
  );
}

/**
 * Works out what to say about money from figures that may be incomplete. With a total of 50,000
 * and a balance of 20,000 on a payable invoice, it shows 20,000 outstanding and, if no paidAmount
 * came, 30,000 paid.
 */
function InvoiceRow(invoice: PortalInvoice) {
  const { totalAmount = 0, currencyCode, status } = invoice;
  const money = (amount: number) => formatMoney(amount, currencyCode);
  const balance = balanceOf(invoice);
  // A recorded paidAmount is used even when it is 0, because ?? steps in only for null and
  // undefined. Math.max keeps the derived amount from going negative where the balance is above
  // the total, as when the total is missing and counts as 0.
  const paid = invoice.paidAmount ?? Math.max(0, totalAmount - balance);
  // The same isPayable test picks this wording and shows the pay button below, so an outstanding
  // amount and a way to pay it appear together. Otherwise the total is shown, or the paid amount
  // where the total is 0 or missing.
  const standing = isPayable(invoice)
    ? `${money(balance)} ${lang('outstanding', 'zinadaiwa')}`
    : money(totalAmount || paid);
  return (
    <Item
      title={numberOf(invoice)}
      detail={dotted(
        standing,
        paid > 0 && `${lang('paid', 'zimelipwa')} ${money(paid)}`,
        status && statusWords(status).label,
        dated(lang('due', 'mwisho'), invoice.dueDate),
      )}
      trailing={
        isPayable(invoice) && (
          <Button size="small" onClick={() => pay(invoice)}>
            {lang('Pay now', 'Lipa sasa')}
          </Button>
        )
      }
    />
  );
}

/**
 * Builds a tab that exists only when the case has such a record. For a missing or empty record the
 * result is false, which takes the tab's place in the list.
 */
function factsTab(
  id: string,
  label: string,
  record: object | undefined,
  pairs: [label: string, value: string | undefined][],
) {
  // Returning an empty array from flatMap drops the pair, so facts without a value leave no blank
  // row. Institutions that join to an empty string go the same way.
  const facts = pairs.flatMap(([name, value]) => (value ? { label: name, value: displayLabel(value) } : []));
  const content =
    facts.length > 0 ? <Facts facts={facts} /> : <EmptyState compact>{CASE_WORDS.nothingYet()}</EmptyState>;
  // The test is on the record, not on the facts. A record that has keys but none of the listed
  // values still gets its tab, with the "nothing recorded" text in it.
  return Object.keys(record ?? {}).length > 0 && { id, label, content };
}

/**
 * Rebuilds the whole look from the case it is given and keeps nothing itself. The missing-status
 * defaults differ by what is described: open for the case, scheduled for a proceeding.
 */
function describeCase(matter: ClientCase): RecordLook {
  const {
    hearings = [],
    hearingReports = [],
    documents = [],
    timeline = [],
    invoices = [],
    litigation,
    compliance,
  } = matter;
  const proceedings = hearings.map((hearing) => (
    <Item
      title={proceedingTitle(hearing)}
      detail={dotted(momentLabel(hearing.scheduledAt), displayLabel(hearing.venue))}
      trailing={badge(caseStatuses.look(hearing.status ?? 'scheduled'))}
      onClick={() => openProceeding(hearing)}
    />
  ));
  // The case's documents go along to the report's drawer, as the report is opened from here
  // without a request of its own for them.
  const reports = hearingReports.map((report) => (
    <Item
      title={dotted(CASE_WORDS.proceedingReport(), formatCalendarDate(report.publishedAt))}
      detail={report.summary}
      onClick={() => openReport(report, documents)}
    />
  ));
  return {
    name: caseTitle(matter),
    description: dotted(matter.matterNo, matter.courtName),
    badge: caseStatuses.look(matter.status ?? 'open'),
    tabs: [
      { id: 'overview', label: WORDS.overview(), content: <Overview {...matter} /> },
      { id: 'proceedings', label: CASE_WORDS.proceedings(), content: <Rows>{proceedings}</Rows> },
      { id: 'reports', label: WORDS.reports(), content: <Rows>{reports}</Rows> },
      { id: 'activities', label: CASE_WORDS.activities(), content: <Activities {...matter} /> },
      { id: 'appointments', label: CASE_WORDS.appointments(), content: <Appointments {...matter} /> },
      { id: 'timeline', label: CASE_WORDS.timeline(), content: <Updates updates={timeline} /> },
      { id: 'documents', label: CASE_WORDS.documents(), content: <SharedDocuments documents={documents} /> },
      {
        id: 'invoices',
        label: lang('Invoices', 'Ankara'),
        content: (
          <Rows empty={lang('No invoices on this case yet.', 'Bado hakuna ankara za shauri hili.')}>
            {invoices.map((invoice) => (
              <InvoiceRow {...invoice} />
            ))}
          </Rows>
        ),
      },
      factsTab('litigation', lang('Litigation', 'Mahakamani'), litigation, [
        [lang('Case number', 'Namba ya shauri'), litigation?.caseNumber],
        [lang('Court', 'Mahakama'), litigation?.courtName],
        [lang('Registry', 'Masjala'), litigation?.registry],
        [lang('Division', 'Divisheni'), litigation?.division],
        [lang('Judge', 'Jaji'), litigation?.judgeName],
        [lang('Nature of claim', 'Aina ya dai'), litigation?.natureOfClaim],
      ]),
      factsTab('compliance', lang('Compliance', 'Uzingatiaji'), compliance, [
        [WORDS.type(), compliance?.engagementSubtype],
        [lang('Institutions', 'Taasisi'), compliance?.institutions?.join(', ')],
        [lang('Next renewal', 'Uhuishaji ujao'), formatCalendarDate(compliance?.renewalAt)],
      ]),
    ],
  };
}

function Workspace({ matterId }: { matterId: string }) {
  const detail = portal.useResource('GET /portals/customer/matters/:matterId', { params: { matterId } });
  // The reply comes in two shapes: the case itself, or an object holding it under matter. Both are
  // brought to the bare case here, and withoutWithheld is applied before describeCase or any tab
  // sees a value.
  const source = partOf(detail, (reply) => withoutWithheld('matter' in reply ? reply.matter : reply));
  return <RecordDrawer id="paMatterWs" size="wide" kind={CASE_WORDS.case()} source={source} describe={describeCase} />;
}

export function openCase(matterId: string): void {
  // The dialog's promise is dropped on purpose with void: callers are click handlers and do not
  // wait for the drawer to close.
  void openDialog(() => <Workspace matterId={matterId} />);
}
