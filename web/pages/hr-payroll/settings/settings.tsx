/*
 * Lays out the HR settings page: automatic payroll, the NSSF share and the notifications. Each
 * section waits for its own resource in its own Loaded, so one that is slow or fails does not hold
 * back the others. The controls write their saved values into these same resources, which is how a
 * change reaches the page.
 */
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { ratesInForce, statutoryDefaults } from '../payroll/payroll-data.ts';
import { NotificationList } from './notification-list.tsx';
import { notificationSettings } from './notification-settings.ts';
import { AutoRunSwitch, NssfChoice, payrollSettings } from './payroll-choices.tsx';

export function View() {
  // The notification list also reads payrollSettings directly for its month-end notes, with no
  // Loaded around that read, so this resource serves more than the first card.
  useFresh(payrollSettings);
  useFresh(statutoryDefaults);
  useFresh(notificationSettings);
  return (
    <Screen id="tab-settings" title={WORDS.settings()} narrow>
      <Card title={lang('Automatic payroll', 'Mishahara ya kiotomatiki')}>
        <Loaded resource={payrollSettings}>{(settings) => <AutoRunSwitch settings={settings} />}</Loaded>
      </Card>
      <Card
        title="NSSF"
        description={lang(
          "Who carries the employee's share. Applies to payroll runs made from now on; past runs keep what they deducted.",
          'Nani anabeba sehemu ya mfanyakazi. Inatumika kwa payroll zitakazoandaliwa kuanzia sasa; za zamani zinabaki kama zilivyokatwa.',
        )}
      >
        <Loaded resource={statutoryDefaults}>{(rates) => <NssfChoice rates={ratesInForce(rates)} />}</Loaded>
      </Card>
      <Loaded
        resource={notificationSettings}
        failed={lang(
          'Could not load settings. Refresh to try again.',
          'Imeshindwa kupakia mipangilio. Onyesha upya ujaribu tena.',
        )}
      >
        {(all) => <NotificationList all={all} />}
      </Loaded>
    </Screen>
  );
}
