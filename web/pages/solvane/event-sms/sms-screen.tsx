/*
 * Builds the SMS screen with its three modes: bulk sending, automation rules and the report. The
 * shared smsMode signal decides which one is shown, so code elsewhere can switch the screen by
 * setting it. Each mode brings its own Body, which gets the event props. A click on a tab changes
 * the mode only after mayLeaveForms agrees.
 */
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { AutomationRules } from './automation-rules.tsx';
import { JobList } from './job-list.tsx';
import { SmsCompose } from './sms-compose.tsx';
import { automations, smsTab } from './sms-data.ts';
import { chooseSmsMode, smsMode } from './sms-mode.ts';
import { SmsReport } from './sms-report.tsx';
import { ReportTemplates, SmsTemplates } from './template-lists.tsx';

function BulkMode({ workspace }: InEvent) {
  return (
    <Loaded resource={smsTab}>
      {(tab) => (
        <>
          <SmsCompose workspace={workspace} tab={tab} />
          <JobList workspace={workspace} jobs={tab.jobs} />
          <SmsTemplates workspace={workspace} tab={tab} />
          <ReportTemplates workspace={workspace} tab={tab} />
        </>
      )}
    </Loaded>
  );
}

function SmsScreen(props: InEvent) {
  useFresh(smsTab);
  useFresh(automations);
  const bulk = { value: 'bulk', label: 'Bulk SMS', Body: BulkMode };
  // Undefined until the rules have loaded. A count of 0 is turned into undefined below, so neither
  // case puts a number on the tab.
  const activeRules = automations.data?.rules?.filter(({ active }) => active).length;
  const modes = [
    bulk,
    {
      value: 'automation',
      label: lang('SMS Automation', 'SMS Otomatiki'),
      count: activeRules || undefined,
      Body: AutomationRules,
    },
    { value: 'report', label: lang('Report', 'Ripoti'), Body: SmsReport },
  ];
  // The mode is a plain string that may come from storage, so a value that matches no tab falls
  // back to bulk.
  const { value, Body } = modes.find((mode) => mode.value === smsMode.value) ?? bulk;
  return (
    <Screen title="SMS">
      <Tabs
        label={lang('SMS mode', 'Hali ya SMS')}
        options={modes}
        value={value}
        onChange={async (mode) => (await mayLeaveForms()) && chooseSmsMode(mode)}
      />
      <Body {...props} />
    </Screen>
  );
}

export const View = eventView(SmsScreen, [smsTab, automations]);
