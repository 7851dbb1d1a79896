import { cardCutsFromSettings } from '#contract/solvane/card-rule.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';

/** Leads to the settings of the amounts that earn a card or meet the committee's minimum. */
export function SetAmounts({ children }: { children: string }) {
  return (
    <Button
      variant="link"
      size="small"
      class="kpi-link"
      onClick={() => showSection('settings', { section: 'committee' })}
    >
      {children}
    </Button>
  );
}

/** Without these amounts nobody earns a card, whatever they paid. */
export function linkToCardAmounts(event: FamilyEvent) {
  const { singleFromTzs, doubleFromTzs } = cardCutsFromSettings(event.settings);
  if (singleFromTzs > 0 || doubleFromTzs > 0) return null;
  return <SetAmounts>{lang('Set the single / double amount →', 'Weka kiwango cha Single / Double →')}</SetAmounts>;
}
