/*
 * Lays out the currency screen: the form that records an exchange comes first, then the card with
 * the fallback rates. The two share no props, so either can change or fail without the screen
 * passing anything between them.
 */
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { ExchangeForm } from './exchange-form.tsx';
import { FallbackRates } from './fallback-rates.tsx';

export function View() {
  return (
    <Screen
      id="tab-currency-adjustments"
      title={lang('Currency & Exchanges', 'Sarafu na Ubadilishaji')}
      badge={
        <Badge
          tone="info"
          title={lang('The currency your books are kept in', 'Sarafu inayotumika kwenye vitabu vyako')}
        >
          {lang('Base currency: TZS — Tanzanian Shilling', 'Sarafu ya msingi: TZS — Shilingi ya Tanzania')}
        </Badge>
      }
    >
      <ExchangeForm />
      <FallbackRates />
    </Screen>
  );
}
