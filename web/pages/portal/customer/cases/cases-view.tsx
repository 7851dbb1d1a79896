/*
 * Renders the client's page of legal matters from one shared resource, legalSummary. View waits
 * for the summary through Loaded and hands it to Tabs, which spreads it over the cases,
 * activities, tasks, appointments, documents and reports. The summary holds only a short form of
 * each case; opening a card calls openCase, which loads the full one by id. Document drafts sit
 * beside the shared documents and change their content, badge and links with the unlocked flag.
 * The only state kept here is how many case cards are shown.
 */
import { useSignal } from '@preact/signals';
import { Activity, CalendarDays, FileText, ListChecks, Scale, ScrollText } from 'lucide-preact';
import type { ClientCase, ClientTask, DocumentJob, LegalSummary } from '#contract/customer-portal/case-requests.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { PortalTabs } from '#shell/portal/portal-frame.tsx';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { legalSummary } from './case-data.ts';
import { openTask } from './case-drawers.ts';
import { Activities, Appointments, badge, CaseProgress, Rows, Updates } from './case-lists.tsx';
import { CASE_WORDS, caseStatuses, caseTitle, dated, displayLabel, taskLook } from './case-words.ts';
import { openCase } from './case-workspace.tsx';
import { downloadReport, SharedDocuments } from './shared-documents.tsx';
import './cases-view.css';

/**
 * The number of cards at first, and the base that each click on "Show more cases" doubles.
 */
const CASES_AT_ONCE = 6;
/**
 * Stands in on the buy button when the job brings no price.
 */
const USUAL_PRICE = 15_000;
/**
 * Counted in characters of the draft's text, not in lines or pages.
 */
const DRAFT_SHOWN = 4000;
const BLURRED_LINES = 6;

function CaseCard(matter: ClientCase) {
  // The dash is only for a missing matterNo. The court's name decides the card's description:
  // without it a caseNumber is not shown either, and the general words for a legal case take over.
  const { matterId, matterNo = '—', courtName, caseNumber, nextHearingAt, timelinePreview = [] } = matter;
  return (
    <Card
      title={caseTitle(matter)}
      description={courtName ? dotted(courtName, caseNumber) : lang('Legal case', 'Shauri')}
      actions={badge(caseStatuses.look(matter.status))}
      footer={<Button onClick={() => openCase(matterId)}>{lang('View full case', 'Ona shauri lote')}</Button>}
    >
      <p class="muted">{dotted(matterNo, dated(CASE_WORDS.nextCourtDate(), nextHearingAt))}</p>
      <CaseProgress {...matter} />
      {timelinePreview.length > 0 ? (
        <Updates updates={timelinePreview.slice(0, 1)} />
      ) : (
        <p class="muted">{CASE_WORDS.noUpdates()}</p>
      )}
    </Card>
  );
}

function Cases({ matters = [] }: LegalSummary) {
  // This hook has to stay above the early return. Hooks are matched by their order, so a list that
  // goes from empty to filled must not change which hooks run.
  const shown = useSignal(CASES_AT_ONCE);
  if (matters.length === 0)
    return <EmptyState icon={Scale}>{lang('You have no cases yet.', 'Bado huna shauri.')}</EmptyState>;
  // Doubling reaches the end of a long list in few clicks: with 20 cases the page shows 6, then
  // 12, then all 20, as the limit is 24 by then. The button goes once the limit covers the list.
  // Keys by matterId keep the cards already shown in place while more are added.
  return (
    <>
      <Grid align="start">
        {matters.slice(0, shown.value).map((matter) => (
          <CaseCard key={matter.matterId} {...matter} />
        ))}
      </Grid>
      {matters.length > shown.value && (
        <Button onClick={() => (shown.value *= 2)}>{lang('Show more cases', 'Onyesha mashauri zaidi')}</Button>
      )}
    </>
  );
}

function TaskRow(task: ClientTask) {
  const { activityCount = 0, progressPercent, nextMilestone, comments = [] } = task;
  // Parts without a value come out as false, empty or undefined, and dotted joins the rest. A
  // finished task shows its completion date in place of the due date, never both. The two inner
  // dotted calls keep a detail with what it belongs to: the latest date appears only when there
  // are updates, and the next milestone only beside a percentage.
  const detail = dotted(
    dated(lang('Given', 'Ilitolewa'), task.assignedAt),
    dated(CASE_WORDS.done(), task.completedAt) || dated(CASE_WORDS.due(), task.dueDate),
    activityCount > 0 &&
      dotted(
        lang(counted(activityCount, 'update'), `Taarifa ${activityCount}`),
        dated(lang('latest', 'ya mwisho'), task.lastActivityAt),
      ),
    typeof progressPercent === 'number' &&
      dotted(`${progressPercent}%`, nextMilestone && `${lang('next', 'inayofuata')}: ${nextMilestone}`),
    comments.length > 0 && `💬 ${comments.length}`,
  );
  return (
    <Item
      title={displayLabel(task.title)}
      detail={detail}
      trailing={badge(taskLook(task))}
      onClick={() => openTask(task)}
    />
  );
}

function JobLink({ address, label, newTab }: { address: string | undefined; label: string; newTab?: boolean }) {
  // The address may be a path, so it is first resolved against the current page, and safeWebUrl
  // then judges the full address. If there is no address, or safeWebUrl gives nothing back, no
  // button is drawn at all.
  const href = address && safeWebUrl(new URL(address, location.href).href);
  return href ? (
    <LinkButton href={href} newTab={newTab}>
      {label}
    </LinkButton>
  ) : null;
}

/** What is bought is only hinted at: the page's heading above lines that hold no text. */
function BlurredPage({ heading }: { heading: string }) {
  // The spans are empty, so removing the blur in the browser reveals no text. The block is
  // decoration and is hidden from screen readers, which already get the heading from the card.
  return (
    <div class="case-blurred" aria-hidden="true">
      <strong>{heading}</strong>
      {Array.from({ length: BLURRED_LINES }, () => (
        <span />
      ))}
    </div>
  );
}

/**
 * The download paths and buyUrl are gathered in links. A job without a preview gets an empty one,
 * so its fields can be read without further checks.
 */
function JobCard({ title, unlocked, priceTzs, preview = {}, draftText, ...links }: DocumentJob) {
  // The flag alone picks the source: a paid job shows the start of its draft, up to 4000
  // characters, and an unpaid one shows only the preview's free text. A draftText that arrives
  // with a locked job is not rendered. The downloads do not depend on this cut.
  const text = unlocked ? draftText?.slice(0, DRAFT_SHOWN) : preview.freeText;
  // The job's own title comes before the preview's heading. The same result heads both the card
  // and the blurred page, so the two match.
  const heading = displayLabel(title || preview.heading) || lang('Custom legal instrument', 'Hati maalum ya kisheria');
  // Badge, links and closing note all follow the same flag as the text. A preview's subheading
  // replaces the "unlock after payment" line even while the job is locked. The price on the buy
  // button falls back to the usual one for 0 as well as for a missing price, because of the ||.
  return (
    <Card
      title={heading}
      description={dotted(
        'DIY',
        preview.subheading ??
          (!unlocked && lang('Custom instrument · unlock after payment', 'Hati maalum · hufunguka baada ya malipo')),
      )}
      actions={badge(
        unlocked
          ? { label: lang('Paid', 'Imelipwa'), tone: 'success' }
          : { label: lang('Awaiting payment', 'Inasubiri malipo'), tone: 'warning' },
      )}
    >
      {text && (
        <pre class="case-draft" tabIndex={0}>
          {text}
        </pre>
      )}
      {!unlocked && <BlurredPage heading={heading} />}
      <Row>
        {unlocked ? (
          <>
            <JobLink address={links.downloadPdfPath} label={lang('Download PDF', 'Pakua PDF')} newTab />
            <JobLink address={links.downloadDocxPath} label={lang('Download DOCX', 'Pakua DOCX')} newTab />
          </>
        ) : (
          <JobLink
            address={links.buyUrl}
            label={dotted(lang('BUY NOW', 'NUNUA SASA'), formatMoney(priceTzs || USUAL_PRICE))}
          />
        )}
      </Row>
      <p class="muted">
        {unlocked
          ? lang(
              'Purchased draft is printable. Formal signing requires a physical or virtual meeting with an advocate.',
              'Rasimu uliyonunua inachapika. Kusaini rasmi kunahitaji kikao na wakili, ana kwa ana au mtandaoni.',
            )
          : lang(
              'Unsigned draft — printable for any nearby attorney to witness after purchase. Signing meetings are arranged separately.',
              'Rasimu isiyosainiwa — baada ya kununua, ichapishe ishuhudiwe na wakili yeyote. Vikao vya kusaini hupangwa kando.',
            )}
      </p>
    </Card>
  );
}

/** The client also works for the firm. The work itself needs the workspace's own sign-in. */
function StaffWork() {
  return (
    <Notice
      actions={
        <LinkButton size="small" href="/attorneys/">
          {lang('Open Attorneys', 'Fungua Mawakili')}
        </LinkButton>
      }
    >
      {lang('You also work on cases for this firm.', 'Pia unafanyia kazi mashauri ya kampuni hii.')}
    </Notice>
  );
}

function Tabs(summary: LegalSummary) {
  // Documents gets no default here because SharedDocuments accepts undefined and supplies the
  // empty list itself.
  const { tasks = [], appointments = [], engagementReports = [], docJobs = [], documents, staffWork } = summary;
  // Built ahead of the tabs because the number of rows decides whether the Reports tab exists.
  const reports = engagementReports.map(({ reportId, title, publishedAt }) => (
    <Item
      title={lang('Progress report', 'Ripoti ya maendeleo')}
      detail={dotted(title, formatCalendarDate(publishedAt))}
      trailing={
        <Button size="small" onClick={() => downloadReport(reportId)}>
          {WORDS.download()}
        </Button>
      }
    />
  ));
  // Cases, Activities and Documents are offered even when empty, so the page keeps its basic
  // shape. Tasks, Appointments and Reports are false without entries and then get no tab. Document
  // jobs have no tab of their own; they follow the shared documents as separate cards.
  return (
    <>
      {staffWork?.attorneysActive && <StaffWork />}
      <PortalTabs
        label={lang('My cases', 'Mashauri yangu')}
        tabs={[
          { id: 'cases', icon: Scale, label: lang('Cases', 'Mashauri'), panel: <Cases {...summary} /> },
          {
            id: 'activities',
            icon: Activity,
            label: CASE_WORDS.activities(),
            panel: (
              <Card>
                <Activities {...summary} />
              </Card>
            ),
          },
          tasks.length > 0 && {
            id: 'tasks',
            icon: ListChecks,
            label: lang('Tasks', 'Kazi'),
            panel: (
              <Card>
                <Rows>
                  {tasks.map((task) => (
                    <TaskRow {...task} />
                  ))}
                </Rows>
              </Card>
            ),
          },
          appointments.length > 0 && {
            id: 'appointments',
            icon: CalendarDays,
            label: CASE_WORDS.appointments(),
            panel: (
              <Card>
                <Appointments {...summary} />
              </Card>
            ),
          },
          {
            id: 'documents',
            icon: FileText,
            label: CASE_WORDS.documents(),
            panel: (
              <>
                <Card>
                  <SharedDocuments documents={documents} />
                </Card>
                {docJobs.map((job) => (
                  <JobCard {...job} />
                ))}
              </>
            ),
          },
          reports.length > 0 && {
            id: 'reports',
            icon: ScrollText,
            label: WORDS.reports(),
            panel: (
              <Card>
                <Rows>{reports}</Rows>
              </Card>
            ),
          },
        ]}
      />
    </>
  );
}

export function View() {
  // The resource belongs to the module, not to this component, so its data can outlast a visit to
  // the page. That is why useFresh is called on it here, before Loaded reads it.
  useFresh(legalSummary);
  return <Loaded resource={legalSummary}>{(summary) => <Tabs {...summary} />}</Loaded>;
}
