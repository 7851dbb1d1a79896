import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen.tsx';
import { FallbackRates } from './fallback-rates.tsx';

export function View() {
  return (
    <Screen id="tab-currency-adjustments" title={lang('Currency & Exchanges', 'Sarafu na Ubadilishaji')}>
      <FallbackRates />
    </Screen>
  );
}
