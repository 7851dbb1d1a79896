/*
 * Draws the card of HR notifications, grouped by category, each with an on/off switch and, where
 * it has editable fields, a button that opens its wording editor. The list holds the key of the
 * one open editor, and a row asks for a change of that key through onEdit. A switch saves at once
 * through changeNotification, which writes the server's reply into the resource that `all` comes
 * from. Month-end messages also carry a note on when they stay silent.
 */
import { useSignal } from '@preact/signals';
import type { HrNotificationSetting, HrNotificationSettings } from '#contract/hr-payroll/hr-settings.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { changeNotification, inPageLanguage } from './notification-settings.ts';
import { payrollSettings } from './payroll-choices.tsx';
import { useSavedChoice } from './use-saved-choice.ts';
import { channelNames, WordingEditor } from './wording-editor.tsx';
import './notification-list.css';

/**
 * Used when the reply gives no minimum, and also when it gives 0, because the fallback below is
 * `||`.
 */
const USUAL_MONTH_END_MINIMUM = 10;

interface RowProps {
  setting: HrNotificationSetting;
  all: HrNotificationSettings;
}

function MonthEndNote({ setting, all }: RowProps) {
  const minimum = all.monthEndMinEmployees || USUAL_MONTH_END_MINIMUM;
  const count = all.activeEmployeeCount ?? 0;

  function whyHeld(): string | false {
    // Checked before the headcount, since with automatic payroll off the number of employees makes
    // no difference. The strict `=== false` keeps settings that have not loaded yet from being
    // taken as off.
    if (payrollSettings.data?.monthEndAutoRun === false) {
      return lang(
        'Automatic monthly payroll is off, so this is not sent.',
        'Mishahara ya kiotomatiki imezimwa, kwa hiyo hii haitumwi.',
      );
    }
    // The server's flag decides whether the message is held; the two numbers just fill the
    // sentence. With a minimum of 10 and 4 active employees it says "10+" and "You have 4".
    // Without the flag the result is falsy, and the neutral text below is shown instead.
    return (
      setting.heldByHeadcount &&
      lang(
        `Only for employers with ${minimum}+ active employees. You have ${count}, so this stays silent even when on.`,
        `Kwa waajiri wenye wafanyakazi ${minimum}+ pekee. Una ${count}, kwa hiyo haitatumwa hata ukiwasha.`,
      )
    );
  }

  const held = whyHeld();
  return (
    <Text size="small" tone={held ? 'warning' : 'neutral'}>
      {held ||
        lang(
          `Sent only while you have ${minimum} or more active employees.`,
          `Inatumwa tu ukiwa na wafanyakazi ${minimum} au zaidi.`,
        )}
    </Text>
  );
}

function NotificationRow({ setting, all, isOpen, onEdit }: RowProps & { isOpen: boolean; onEdit: () => unknown }) {
  const name = inPageLanguage(setting.name);
  // The switch shows the new position while the request runs, then goes back to following
  // setting.enabled. On success the reply is already in the shared settings by then, so the switch
  // stays put; on failure enabled is unchanged, and the switch returns to its old position.
  const toggle = useSavedChoice(setting.enabled, (enabled) =>
    runRequest({
      request: () => changeNotification(setting.key, { enabled }),
      success: enabled ? lang('Switched on', 'Imewashwa') : lang('Switched off', 'Imezimwa'),
      failure: lang('Could not change that setting', 'Imeshindwa kubadilisha'),
    }),
  );
  return (
    <Row justify="between" align="start">
      <Stack gap="tight">
        <Row>
          <strong>{name}</strong>
          {setting.customized && <Badge tone="accent">{lang('Your wording', 'Maneno yako')}</Badge>}
        </Row>
        <span class="muted">{dotted(inPageLanguage(setting.audience), inPageLanguage(setting.trigger))}</span>
        <Row gap="tight">
          {setting.channels?.map((channel) => (
            <Badge key={channel}>{channelNames.label(channel)}</Badge>
          ))}
          <Badge tone="info">
            {setting.kind === 'automatic'
              ? lang('Automatic', 'Kiotomatiki')
              : lang('Only when you press send', 'Ukibonyeza tuma tu')}
          </Badge>
        </Row>
        {setting.monthEnd && <MonthEndNote setting={setting} all={all} />}
      </Stack>
      <Row wrap={false}>
        {Boolean(setting.fields?.length) && (
          <Button size="small" onClick={onEdit}>
            {isOpen ? WORDS.close() : lang('Edit wording', 'Hariri maneno')}
          </Button>
        )}
        <SwitchField {...toggle} aria-label={name} />
      </Row>
    </Row>
  );
}

export function NotificationList({ all }: { all: HrNotificationSettings }) {
  // Empty means that no editor is open. One key for the whole list keeps two editors from being
  // open together.
  const openKey = useSignal('');
  const { notifications, categories } = all;
  const on = notifications.filter(({ enabled }) => enabled).length;
  // Groups keep the order of `notifications`, while the order of the headings comes from
  // `categories`. A category without notifications has no entry here, so its heading is left out
  // below.
  const byCategory = Map.groupBy(notifications, ({ category }) => category);

  // The guard is asked first, because changing the key unmounts the open editor and its typed text
  // with it. If the answer is no, the key stays as it was. The open row's own key closes it;
  // another row's key moves the editor there in one step.
  async function toggleEditor(key: string) {
    if (await mayLeaveForms()) openKey.value = openKey.value === key ? '' : key;
  }

  return (
    <Card
      title={lang('Notifications', 'Arifa')}
      description={lang(
        'Messages HR sends to you and your staff. Nothing is sent until you switch it on.',
        'Ujumbe ambao HR hutuma kwako na kwa wafanyakazi. Hakuna kinachotumwa mpaka uwashe.',
      )}
      actions={
        <Badge>{lang(`${on} of ${notifications.length} on`, `${on} kati ya ${notifications.length} zimewashwa`)}</Badge>
      }
    >
      {categories
        .filter(({ key }) => byCategory.has(key))
        .map(({ key, label }) => (
          <div key={key} class="hr-notification-group">
            <h3>{inPageLanguage(label)}</h3>
            {byCategory.get(key)?.map((setting) => (
              <Stack key={setting.key} class="hr-notification">
                <NotificationRow
                  setting={setting}
                  all={all}
                  isOpen={openKey.value === setting.key}
                  onEdit={() => void toggleEditor(setting.key)}
                />
                {openKey.value === setting.key && (
                  <WordingEditor setting={setting} onClose={() => (openKey.value = '')} />
                )}
              </Stack>
            ))}
          </div>
        ))}
    </Card>
  );
}
