/*
 * Wraps the shared SMS credits view in a CRM screen, adds an action for the sender settings, and
 * gives the view this section's name as the place to return to.
 */
import { Tag } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { SmsCreditsView } from '#features/sms-credits/credits-view.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { crmOpenSenderConfig } from '../openers.ts';

export function View() {
  return (
    <Screen
      id="tab-sms-credits"
      title={lang('SMS Credits', 'Salio la SMS')}
      moreActions={[
        { label: lang('Sender settings', 'Mipangilio ya mtumaji'), icon: Tag, run: () => crmOpenSenderConfig() },
      ]}
    >
      <SmsCreditsView returnTo="sms-credits" />
    </Screen>
  );
}
