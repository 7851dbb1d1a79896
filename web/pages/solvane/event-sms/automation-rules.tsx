/*
 * Shows an event's automatic SMS rules and lets an organiser switch, reword and preview them.
 * `AutomationRules` waits for the shared `automations` resource and hands its data to `Rules`,
 * which draws warnings, coming sends, the rules and the recent runs. A tap on a rule opens the
 * edit dialog, while its switch saves on its own and keeps a temporary choice until the resource
 * catches up. Writes go through `eventData.call` with a signed body.
 */
import { useSignal } from '@preact/signals';
import { Eye } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import {
  AUTO_RULE_LABELS,
  type AutomationRule,
  type AutomationRun,
  type Automations,
  RULE_BODY_LENGTH,
} from '#contract/solvane/automation.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { buySms, buySmsLabel, eventsSmsBalance, OWN_GATEWAY, smsLink } from '#features/events-sms.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, signed, type Workspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS } from '../words.ts';
import { automations, bodyOf } from './sms-data.ts';
import { deliveryBadge, ruleOfRun } from './sms-report.tsx';

/**
 * One list for both languages of the hint, so the two cannot name different variables. It is only
 * shown; nothing here replaces or checks a variable in the text.
 */
const VARIABLES = '{jina} {tukio} {tarehe} {mahali} {siku} {ahadi} {salio} {kima} {simu} {kikao} {saa} {kazi}';

const ruleNames = vocabulary(AUTO_RULE_LABELS);

/**
 * The same `offsetDays` means something else for each trigger: 3 is three days after the event for
 * `after_event`, an interval of three days for a trigger that begins with `recurring_`, and three
 * days before for the rest. A new kind of trigger falls into that last case unless it is added
 * here.
 */
function offsetLabel({ trigger }: AutomationRule): string {
  if (trigger === 'after_event') return lang('Days after', 'Siku baada');
  return trigger.startsWith('recurring_') ? lang('Every N days', 'Kila siku ngapi') : lang('Days before', 'Siku kabla');
}

/**
 * Edits both wordings and the day offset of one rule. Switching it on or off is left to
 * `RuleSwitch`, so `active` is not among the values sent.
 */
function showAutomationEdit({ params }: Workspace, rule: AutomationRule): void {
  // The one place that says which fields are editable. The form's first values and the record it
  // is compared with both pass through it, so a field added here needs an input below as well.
  const wordingOf = ({ bodySw, bodyEn, offsetDays }: AutomationRule) => ({ bodySw, bodyEn, offsetDays });
  // The reply pairs each rule with its active state; only the rule itself is kept, so that the
  // record can be found by its `id`. A reply without rules counts as an empty list.
  const readRules = async () =>
    mapResult(await eventData.call('GET /solvane/events/:eventId/automations', { params }), ({ rules = [] }) =>
      rules.map((one) => one.rule),
    );
  void openFormDialog({
    title: ruleNames.label(rule.key),
    columns: 1,
    initial: wordingOf(rule),
    record: editedRecord(readRules, 'id', rule, wordingOf),
    // The dialog's values already have the shape of `wordingOf`, so they are sent as they are. The
    // rule's id travels in the path.
    submit: (wording) =>
      eventData.call('PUT /solvane/events/:eventId/automations/:ruleId', {
        params: { ...params, ruleId: rule.id },
        body: signed(wording),
      }),
    success: EVENT_WORDS.saved(),
    // `typed` is the Swahili text as it stands in the form, so the counter follows each keystroke.
    // It takes the danger tone only above the limit; a text of exactly `RULE_BODY_LENGTH` is still
    // fine.
    body: ({ fields, values: { bodySw: typed } }) => (
      <>
        <TextAreaField
          field={fields.bodySw}
          label={lang('Message (Swahili)', 'Ujumbe (Kiswahili)')}
          rows={4}
          maxLength={RULE_BODY_LENGTH}
          hint={
            <Text
              tone={typed.length > RULE_BODY_LENGTH ? 'danger' : undefined}
            >{`${typed.length}/${RULE_BODY_LENGTH}`}</Text>
          }
        />
        <TextAreaField
          field={fields.bodyEn}
          label={lang('Message (English)', 'Ujumbe (Kiingereza)')}
          rows={3}
          maxLength={RULE_BODY_LENGTH}
        />
        <NumberField field={fields.offsetDays} label={offsetLabel(rule)} whole min={0} max={365} />
        <p class="muted">
          {lang(
            `Variables: ${VARIABLES}. Plain characters only — emoji double the cost per SMS.`,
            `Vigezo: ${VARIABLES}. Tumia herufi za kawaida tu — alama za hisia (emoji) hupandisha gharama mara mbili.`,
          )}
        </p>
      </>
    ),
  });
}

/**
 * Asks the server what would go out now and lists it. Although it is a POST, `event-data`
 * registers this path as changing nothing, so it does not cause the workspace to be read again.
 */
async function previewDue({ params }: Workspace): Promise<void> {
  const reply = await eventData.call('POST /solvane/events/:eventId/automations/preview', { params, body: signed({}) });
  if (!reply.ok) return toast(failureText(reply), 'error');
  // Rules with nothing to send are left out. If that removes every line, a short toast says so
  // instead of a dialog with only its heading: counts of 0 and 4 give one line, counts of 0 and 0
  // give the toast.
  const lines = (reply.data.preview ?? [])
    .filter(({ sent }) => sent > 0)
    .map(({ ruleKey, sent }) => `• ${ruleNames.label(ruleKey)}: ${sent}`);
  if (lines.length === 0)
    return toast(lang('No SMS are due right now.', 'Hakuna SMS inayosubiri kutumwa sasa.'), 'info');
  return void vxAlert([lang('Would send now:', 'Zingetumwa sasa:'), '', ...lines].join('\n'));
}

/** Shows what was chosen while it is saved, and springs back when the save fails. */
function RuleSwitch({
  params,
  ruleId,
  name,
  active,
}: { ruleId: string; name: string; active: boolean } & Pick<Workspace, 'params'>) {
  // Undefined means "follow `active`"; true or false is a choice that the loaded data does not
  // confirm yet.
  const chosen = useSignal<boolean>();
  // Once the loaded state changes, it takes over again and the temporary choice is dropped.
  // Without this the switch would go on showing its own last choice, even after a later reload
  // brought a different state.
  useEffect(() => void (chosen.value = undefined), [active]);
  async function flip(isOn: boolean) {
    chosen.value = isOn;
    const isSaved = await runRequest({
      request: () =>
        eventData.call('POST /solvane/events/:eventId/automations/:ruleId/switch', {
          params: { ...params, ruleId },
          body: signed({ active: isOn }),
        }),
    });
    // The choice stays in place after a successful save. Clearing it here would show the old
    // `active` until the fresh data arrives.
    if (isSaved) return;
    // A lost reply may hide that it was stored.
    await automations.reload({ quietly: true });
    // Only this call's own choice is withdrawn. If the organiser turned a rule on, the save
    // failed, and they turned it off during the reload, `chosen` is now false and belongs to the
    // second call, so it is left alone.
    if (chosen.peek() === isOn) chosen.value = undefined;
  }
  // `??` matters: a chosen false must win over an `active` of true, which `||` would not allow.
  return <SwitchField aria-label={name} value={chosen.value ?? active} onChange={(isOn) => void flip(isOn)} />;
}

/** What is due waits for credits, and is dropped once its day has passed. */
function CreditsWarning() {
  // Both resources are needed for the decision below: the balance, and the provider through which
  // this event's SMS go.
  useFresh(smsLink);
  useFresh(eventsSmsBalance);
  const { balance, isWaived } = eventsSmsBalance.data ?? {};
  // The warning needs a balance of exactly 0. While the balance is still unknown it is undefined,
  // which also differs from 0, so nothing flashes up during loading. A waived balance or a
  // provider other than `OWN_GATEWAY` does not depend on these credits.
  if (balance !== 0 || isWaived || smsLink.data?.sms?.provider !== OWN_GATEWAY) return null;
  return (
    <Notice
      tone="warning"
      actions={
        <Button size="small" onClick={buySms}>
          {buySmsLabel()}
        </Button>
      }
    >
      {lang('There are no SMS credits, so no rule can send.', 'Salio la SMS limeisha, hivyo kanuni hazitumi.')}
    </Notice>
  );
}

/**
 * Missing lists become empty ones, so a new event draws without special cases. `smsReady` has no
 * default: when it is absent, the warning about the provider appears.
 */
function Rules({
  workspace,
  loaded: { rules = [], runs = [], upcoming = [], smsReady },
}: InEvent & { loaded: Automations }) {
  // The two warnings are decided separately, one by `smsReady` and one by the credits. The "Coming
  // up" card is left out when nothing is planned, while the table of runs stays and shows its
  // empty text. Runs are keyed by their position in `runs`.
  return (
    <>
      {!smsReady && (
        <Notice tone="warning">
          {lang(
            'No SMS provider is connected, so no rule can send. Connect one under Settings → Bulk SMS.',
            'Mtoa huduma wa SMS hajaunganishwa, hivyo kanuni hazitumi. Unganisha kwenye Mipangilio → Bulk SMS.',
          )}
        </Notice>
      )}
      <CreditsWarning />
      {upcoming.length > 0 && (
        <Card title={lang('Coming up', 'Zinazofuata')} flush>
          <ItemList>
            {upcoming.map(({ ruleKey, day, count }) => (
              <Item
                key={ruleKey}
                title={ruleNames.label(ruleKey)}
                detail={formatCalendarDate(day)}
                trailing={`${count} SMS`}
              />
            ))}
          </ItemList>
        </Card>
      )}
      <Card
        title={lang('Rules', 'Kanuni')}
        flush
        actions={
          <Button icon={Eye} onClick={() => previewDue(workspace)}>
            {lang('What is due now', 'Zinazosubiri sasa')}
          </Button>
        }
      >
        <ItemList>
          {rules.map(({ rule, active }) => (
            <Item
              key={rule.id}
              title={ruleNames.label(rule.key)}
              detail={bodyOf(rule)}
              onClick={() => showAutomationEdit(workspace, rule)}
              trailing={
                <RuleSwitch
                  params={workspace.params}
                  ruleId={rule.id}
                  name={ruleNames.label(rule.key)}
                  active={active}
                />
              }
            />
          ))}
        </ItemList>
      </Card>
      <RecordList<AutomationRun>
        heading={<h2>{lang('Recent sends', 'Zilizotumwa karibuni')}</h2>}
        source={runs}
        rowKey={(run) => String(runs.indexOf(run))}
        search={false}
        pageSize={10}
        columns={[
          textColumn(WORDS.name(), (run) => run.targetName, { strong: true }),
          textColumn(lang('Rule', 'Kanuni'), ruleOfRun, { phone: 'wide' }),
          dateColumn(WORDS.date(), (run) => run.createdAt, { withTime: true, phone: 'wide' }),
          badgeColumn(WORDS.status(), (run) => deliveryBadge(run.runStatus)),
        ]}
        empty={lang('No rule has sent anything yet.', 'Bado hakuna kanuni iliyotuma.')}
      />
    </>
  );
}

export function AutomationRules({ workspace }: InEvent) {
  return <Loaded resource={automations}>{(loaded) => <Rules workspace={workspace} loaded={loaded} />}</Loaded>;
}
