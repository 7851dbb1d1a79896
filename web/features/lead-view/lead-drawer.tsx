/*
 * Shows a lead or contact in a drawer with its facts, the actions open to it and its history. The
 * drawer works on its own copy of the person: a successful stage change or logged activity is
 * merged into that copy, and the opener is told through onChanged. The history is read for the
 * person as first opened and then filtered by tab at render time. Emailing and converting are left
 * to callbacks carried by the person, and their buttons appear only when those are given.
 */
import { useSignal } from '@preact/signals';
import { Briefcase, Mail, NotebookPen } from 'lucide-preact';
import type { LeadStatus } from '#contract/crm/lead.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { leadStages } from '#widgets/lead-stages.ts';
import { logActivity } from '../crm-data.ts';
import { ActivityInputs, BLANK_ACTIVITY } from './activity-fields.tsx';
import { type HistoryItem, passesFilter, type ShownPerson } from './history.ts';
import { changeStage } from './lead-services.ts';
import { readHistory } from './read-history.ts';
import './lead-drawer.css';

function when(at: string): string {
  // Text that is no date is shown as it came, cut to 16 characters, rather than passed to the
  // formatters.
  if (Number.isNaN(Date.parse(at))) return at.slice(0, 16);
  // A plain date such as 2026-03-05 has exactly 10 characters, so anything longer is taken to have
  // a time. The pattern then removes a year that stands at the end or before a comma: "5 Mar 2026,
  // 10:00" would become "5 Mar, 10:00".
  return (at.length > 10 ? formatDateTime(at) : formatCalendarDate(at)).replace(/ \d{4}(?=,|$)/, '');
}

function HistoryRows({ items }: { items: HistoryItem[] }) {
  // Index of the one expanded row, or -1 for none. An index means nothing once the list is
  // filtered differently, which is why History keys this component by the filter: switching tabs
  // mounts it afresh with all rows closed. The hook must also stay above the early return, so that
  // it runs on each render.
  const openIndex = useSignal(-1);
  if (items.length === 0) return <EmptyState compact>{lang('No activity', 'Hakuna')}</EmptyState>;
  const entries = items.map(({ title, at, sub, body, bad, delivery }, index) => {
    const isOpen = openIndex.value === index;
    // Applies only when the message did not fail, since a bad item is shown as danger even if it
    // is a delivery.
    const usualTone = delivery ? 'success' : 'info';
    return {
      tone: bad ? 'danger' : usualTone,
      title: body ? (
        <Button
          variant="link"
          aria-expanded={isOpen}
          onClick={() => (openIndex.value = isOpen ? -1 : index)}
          class="history-opener"
        >
          {title}
        </Button>
      ) : (
        title
      ),
      detail: (
        <Stack gap="tight">
          <small class="muted">{[when(at), sub].filter(Boolean).join(' - ')}</small>
          {isOpen && <Text block>{body}</Text>}
        </Stack>
      ),
    } as const;
  });
  return <Timeline label={lang('History', 'Historia')} entries={entries} />;
}

function History({ person }: { person: ShownPerson }) {
  // The paths are those of the places that history comes from here: activities, notifications and
  // bulk SMS.
  const history = useFollow(
    useResource(() => readHistory(person)),
    '/crm/activities',
    '/notifications',
    '/bulk-sms',
  );
  // Starts with all kinds. The values of the tabs are the ones that passesFilter understands,
  // where note stands for a group of kinds and the others for a single one.
  const filter = useSignal('all');
  return (
    <Stack id="vx360History">
      <Tabs
        label={lang('History', 'Historia')}
        value={filter.value}
        onChange={(next) => (filter.value = next)}
        options={[
          { value: 'all', label: lang('All', 'Zote') },
          { value: 'email', label: WORDS.email() },
          { value: 'sms', label: 'SMS' },
          { value: 'note', label: WORDS.notes() },
        ]}
      />
      <Loaded resource={history}>
        {({ items, isPartial }) => (
          <>
            {isPartial && (
              <Notice tone="warning">
                {lang('Part of the history could not be loaded.', 'Sehemu ya historia haikupakiwa.')}
              </Notice>
            )}
            <HistoryRows key={filter.value} items={items.filter((item) => passesFilter(item, filter.value))} />
          </>
        )}
      </Loaded>
    </Stack>
  );
}

function LeadDrawer({ opened, close }: { opened: ShownPerson; close: () => void }) {
  // Changes replace this copy, while the opened object stays as the caller passed it.
  const shown = useSignal(opened);
  const person = shown.value;
  const { onEmail, onOpportunity } = person;
  // Undefined for a contact and for a lead without an id. The stage select, the logging and the
  // conversion all depend on it, so they vanish together.
  const leadId = person.kind === 'lead' ? person.id : undefined;

  // Merges into the signal's present value, not into the person of this render, because a request
  // may finish after another change was already applied.
  function changed(changes: Partial<ShownPerson>) {
    shown.value = { ...shown.value, ...changes };
    person.onChanged?.();
  }

  async function moveTo(id: string, status: LeadStatus) {
    const failure = lang('Failed to update stage.', 'Imeshindwa kubadilisha hatua.');
    // The copy is updated only after the request succeeds. On failure the status stays as it was,
    // and the select's value is still derived from it.
    if (await runRequest({ request: () => changeStage(id, status), failure })) changed({ status });
  }

  function log(id: string) {
    void openFormDialog({
      title: lang('Log activity', 'Andika shughuli'),
      initial: { ...BLANK_ACTIVITY, leadId: id },
      submit: logActivity,
      success: lang('Activity logged', 'Shughuli imeandikwa'),
      // Leaving the date blank keeps the follow-up already shown: with 2026-03-05 on display and
      // nothing entered, 2026-03-05 remains.
      onSaved: (_saved, { nextFollowUpAt }) => changed({ followUp: nextFollowUpAt || person.followUp }),
      body: ({ fields }) => <ActivityInputs fields={fields} />,
    });
  }

  // The drawer is closed before the callback runs. It receives the current copy, including a stage
  // or follow-up changed while the drawer was open.
  function writeEmail() {
    close();
    onEmail?.(person);
  }

  // A contact yields false in place of the follow-up fact. A status outside the known stages makes
  // the select show lead, without changing the person.
  return (
    <Drawer id="vx360Overlay" title={person.name || '—'} description={person.company}>
      <Facts
        facts={[
          { label: WORDS.email(), value: person.email },
          { label: WORDS.phone(), value: formatPhone(person.phone) },
          person.kind === 'lead' && {
            label: lang('Next follow-up', 'Ufuatiliaji ujao'),
            value: formatCalendarDate(person.followUp),
          },
        ]}
      />
      {leadId && (
        <SelectField
          label={lang('Stage', 'Hatua')}
          options={leadStages.options()}
          value={leadStages.values.find((status) => status === person.status) ?? 'lead'}
          onChange={(status: LeadStatus) => void moveTo(leadId, status)}
        />
      )}
      <Row>
        {onEmail && (
          <Button icon={Mail} onClick={writeEmail}>
            {lang('Send email', 'Tuma barua pepe')}
          </Button>
        )}
        {leadId && (
          <Button icon={NotebookPen} onClick={() => log(leadId)}>
            {lang('Log activity', 'Andika shughuli')}
          </Button>
        )}
        {leadId && onOpportunity && (
          <Button
            icon={Briefcase}
            busyLabel={lang('Converting…', 'Inabadilisha…')}
            onClick={async () => (await onOpportunity(person)) && close()}
          >
            {lang('Convert to Opportunity', 'Geuza kuwa Mkataba')}
          </Button>
        )}
      </Row>
      <History person={opened} />
    </Drawer>
  );
}

/**
 * Each call opens a drawer with its own state, so two calls for the same person share nothing but
 * the object passed in.
 */
export function showLeadDrawer(person: ShownPerson): Promise<void> {
  return openDialog((close) => <LeadDrawer opened={person} close={() => close()} />);
}
