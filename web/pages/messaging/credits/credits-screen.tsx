/*
 * Wraps the shared SMS credits view in this section's screen and names credits as its return
 * target.
 */
import { lang } from '#core/language.ts';
import { SmsCreditsView } from '#features/sms-credits/credits-view.tsx';
import { Screen } from '#ui/screen/screen.tsx';

export function View() {
  return (
    <Screen id="tab-credits" title={lang('SMS Credits', 'Salio la SMS')}>
      <SmsCreditsView returnTo="credits" />
    </Screen>
  );
}
