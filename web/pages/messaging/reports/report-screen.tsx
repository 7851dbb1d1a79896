/*
 * Lets the user choose what to report on, preview it on screen or download it as a file. The
 * choice, the report and the status line are signals at module level, so they are shared by the
 * functions here and outlive a single showing of View. Preview and download both pass through
 * canAsk, then write their progress and outcome to status. Preview alone fills report, and a
 * running count keeps late replies from replacing newer ones.
 */
import { signal } from '@preact/signals';
import { ChartColumn, Download } from 'lucide-preact';
import type { TargetedKeyboardEvent } from 'preact';
import { addDays, today } from '#contract/calendar-day.ts';
import type { DeliveryReport } from '#contract/messaging/sms-requests.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, succeed } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { messagingData } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf } from '#ui/form/field.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { campaignDate, campaignName, smsCampaigns } from '../campaigns/campaigns.ts';
import { ReportPreview } from './report-preview.tsx';
import { downloadReport, missingChoice, previewReport, type ReportChoice } from './report-request.ts';

const FORMATS = { xlsx: 'Excel', pdf: 'PDF', csv: 'CSV' };
/**
 * Counted in characters after trimming. The hint in PersonField spells out 3 in both languages and
 * must change with it.
 */
const SHORTEST_SEARCH = 3;

const retention = messagingData.resource('GET /bulk-sms/retention');
const choice = signal<ReportChoice>({ kind: 'campaigns', campaignId: '', phone: '', from: '', to: '' });
/**
 * Gives the form controls a field for each property of choice, so what they edit is what
 * previewReport and downloadReport are handed.
 */
const fields = fieldsOf(choice);
const report = signal<DeliveryReport>();
const status = signal<{ text: string; isError?: boolean }>();
/** A reply counts only while it is the latest asked for. */
let previewCount = 0;

/**
 * Has a side effect: when something is missing it puts the reason in status as an error. Callers
 * need only stop on false.
 */
function canAsk(): boolean {
  const text = missingChoice(choice.value);
  if (text) status.value = { text, isError: true };
  return !text;
}

async function preview(): Promise<void> {
  if (!canAsk()) return;
  // Takes a number before waiting. If a first preview holds 1 and a second one raises the count to
  // 2, the first reply finds 1 against 2 and is dropped, whichever arrives first.
  const asked = (previewCount += 1);
  status.value = { text: lang('Building report…', 'Inaandaa ripoti…') };
  const result = await previewReport(choice.value);
  if (asked !== previewCount) return;
  // A failed preview also removes the report shown before, so an error never stands above rows
  // from an earlier request.
  report.value = result.ok ? result.data : undefined;
  status.value = result.ok
    ? undefined
    : {
        text: failureText(result, lang('Could not build that report.', 'Imeshindwa kuandaa ripoti hiyo.')),
        isError: true,
      };
}

async function download(format: string): Promise<void> {
  if (!canAsk()) return;
  status.value = { text: lang(`Preparing ${format.toUpperCase()}…`, `Inaandaa ${format.toUpperCase()}…`) };
  // Success and rejection both end as a status value, so a failed download leaves no unhandled
  // rejection. The report on screen is not touched.
  status.value = await downloadReport(choice.value, format).then(
    () => ({ text: lang('Downloaded.', 'Imepakuliwa.') }),
    () => ({ text: lang('Could not download that report.', 'Imeshindwa kupakua ripoti hiyo.'), isError: true }),
  );
}

/**
 * Raising the count makes a preview still under way stale, so its reply cannot bring back a report
 * of the former kind after the screen has been cleared.
 */
function setKind(kind: ReportChoice['kind']): void {
  previewCount += 1;
  fields.kind.value = kind;
  report.value = undefined;
  status.value = undefined;
}

/**
 * With 7, from becomes the day seven days before today and to becomes today. With 0 both are
 * emptied, which stands for all time. Nothing is requested until Preview or a download is pressed.
 */
function setQuickRange(days: number): void {
  choice.value = { ...choice.value, from: days ? addDays(today(), -days) : '', to: days ? today() : '' };
}

async function findRecipients(typed: string) {
  const q = typed.trim();
  // Input that is too short is answered with a successful empty list, with no request sent and no
  // error shown.
  if (q.length < SHORTEST_SEARCH) return succeed([]);
  return mapResult(
    await messagingData.rows('GET /bulk-sms/recipients', 'recipients?', { query: { q, limit: 25 } }),
    (found) =>
      found.map(({ recipientPhoneNumber: value, totalMessages, lastMessageAt }) => {
        // The raw number is kept as value, because that is what goes into the request; formatPhone
        // shapes only the label.
        const day = formatCalendarDate(lastMessageAt);
        return {
          value,
          label: formatPhone(value),
          sub: lang(`${counted(totalMessages, 'message')} · last ${day}`, `Jumbe ${totalMessages} · wa mwisho ${day}`),
        };
      }),
  );
}

/** The box keeps the first Enter for its open list, but here any number is an answer. A chosen row asks by itself. */
function previewTyped(event: TargetedKeyboardEvent<HTMLFormElement>): void {
  // The attribute is taken to mean that a row in the open list is highlighted. Enter then picks
  // that row, and onSelect starts the preview.
  const isChoosing = event.target instanceof Element && event.target.hasAttribute('aria-activedescendant');
  // When Enter was not prevented, the form submits and onSubmit asks for the preview, so acting
  // only on a prevented Enter avoids asking twice.
  if (event.key === 'Enter' && event.defaultPrevented && !isChoosing) void preview();
}

function PersonField() {
  // Short input and a search without hits both end in an empty list, so the length decides which
  // of the two messages is shown.
  const isTooShort = fields.phone.value.trim().length < SHORTEST_SEARCH;
  return (
    <form
      onKeyDown={previewTyped}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and leave the page.
        event.preventDefault();
        void preview();
      }}
    >
      <SuggestField
        field={fields.phone}
        label={lang('Phone number', 'Namba ya simu')}
        search={findRecipients}
        noMatch={
          isTooShort
            ? lang('Type at least 3 digits.', 'Andika angalau tarakimu 3.')
            : lang('No SMS found for that number.', 'Hakuna SMS za namba hiyo.')
        }
        onSelect={({ value }) => {
          // Must come before preview, which reads the number from choice and would otherwise use
          // the text typed so far.
          fields.phone.value = value;
          void preview();
        }}
      />
    </form>
  );
}

/**
 * Loaded hands over the campaigns once they are there; the placeholder tells an empty list apart
 * from one where nothing has been picked yet.
 */
function CampaignField() {
  return (
    <Loaded resource={smsCampaigns}>
      {(campaigns) => (
        <SelectField
          wide
          field={fields.campaignId}
          label={lang('Campaign', 'Kampeni')}
          placeholder={
            campaigns.length > 0
              ? lang('Choose a campaign', 'Chagua kampeni')
              : lang('No campaigns yet', 'Bado hakuna kampeni')
          }
          options={campaigns.map((campaign) => ({
            value: campaign.campaignId,
            label: `${campaignName(campaign)} — ${formatCalendarDate(campaignDate(campaign))}`,
          }))}
        />
      )}
    </Loaded>
  );
}

/**
 * Reading the kind here redraws the card when it changes, swapping in the campaign or person
 * field. The date fields and buttons stay for every kind.
 */
function Choices() {
  const kind = fields.kind.value;
  return (
    <Card>
      <FormGrid>
        <Row>
          <Segmented
            label={lang('Report on', 'Ripoti ya')}
            value={kind}
            onChange={setKind}
            options={[
              { value: 'campaigns', label: lang('All', 'Zote') },
              { value: 'campaign', label: lang('One campaign', 'Kampeni moja') },
              { value: 'recipient', label: lang('One person', 'Mtu mmoja') },
            ]}
          />
        </Row>
        {kind === 'campaign' && <CampaignField />}
        {kind === 'recipient' && <PersonField />}
        <DateField field={fields.from} label={lang('From', 'Kuanzia')} />
        <DateField field={fields.to} label={lang('To', 'Hadi')} />
        <Row justify="between">
          <Row gap="tight">
            {[7, 30, 90, 0].map((days) => (
              <Button key={days} size="small" variant="ghost" onClick={() => setQuickRange(days)}>
                {days ? lang(counted(days, 'day'), `Siku ${days}`) : lang('All time', 'Muda wote')}
              </Button>
            ))}
          </Row>
          <Row>
            {Object.entries(FORMATS).map(([format, name]) => (
              <Button key={format} icon={Download} onClick={() => download(format)}>
                {name}
              </Button>
            ))}
            <Button variant="primary" onClick={preview}>
              {lang('Preview', 'Hakiki')}
            </Button>
          </Row>
        </Row>
      </FormGrid>
    </Card>
  );
}

export function View() {
  // Falls back to 5 while the retention period has not been read or is missing from the reply.
  const years = retention.data?.retention?.years ?? 5;
  return (
    <Screen
      id="tab-reports"
      title={lang('Reports & Export', 'Ripoti na Uhamishaji')}
      description={lang(`SMS records retained ${years} years`, `Kumbukumbu za SMS huhifadhiwa miaka ${years}`)}
    >
      <Choices />
      {status.value && (
        <Notice id="rep-status" tone={status.value.isError ? 'danger' : 'success'}>
          {status.value.text}
        </Notice>
      )}
      {report.value ? (
        <ReportPreview report={report.value} />
      ) : (
        <EmptyState icon={ChartColumn}>
          {lang(
            'Pick what to report on, set a date range, then Preview or download as Excel, PDF or CSV.',
            'Chagua cha kuripoti, weka tarehe, kisha Hakiki au pakua kama Excel, PDF au CSV.',
          )}
        </EmptyState>
      )}
    </Screen>
  );
}
