/*
 * Draws the filters that narrow the ad figures by platform, ad account and, on request, date
 * range. The choices live in signals shared with other modules, so a change here reaches whatever
 * else reads them. Only a half-picked date range is held locally, until it can be applied as a
 * whole.
 */
import { useSignal } from '@preact/signals';
import { accountName, platformLabel, PLATFORMS } from '#contract/ads-manager/account.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';
import { chosenOption, type PeriodChoice } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { accounts } from '../ads-data.ts';
import { periodChoice, periodOptions } from './figure-period.ts';
import { accountFilter, accountsInView, chosenAccount, platformFilter } from './figure-scope.ts';
import './scope-filters.css';

/**
 * Clears the account together with the platform, so an account of the former platform does not
 * stay chosen under the new one.
 */
function choosePlatform(platform: string): void {
  platformFilter.value = platform;
  accountFilter().value = '';
}

export function ScopeFilters({ withDates }: { withDates?: boolean }) {
  const chosen = platformFilter.value;
  // Offers platforms that have an account, plus the chosen one even if it has none, so the select
  // always has an option for its current value.
  const platforms = PLATFORMS.filter(
    (key) => key === chosen || accounts().data?.some(({ platform }) => platform === key),
  );
  const offered = accountsInView();
  // Holds a range that lacks a start or an end. The picker shows it in place of `periodChoice`,
  // and the warning below depends on it.
  const unfinished = useSignal<PeriodChoice | undefined>(undefined);
  function choosePeriod(choice: PeriodChoice) {
    const needsDays = chosenOption(periodOptions(), choice)?.asks === 'range';
    // A preset is whole at once, while a range needs both days. With a start and an empty end, the
    // choice goes to `unfinished` and the figures keep their former period.
    const isWhole = !needsDays || (choice.start !== '' && choice.end !== '');
    unfinished.value = isWhole ? undefined : choice;
    if (isWhole) periodChoice.value = choice;
  }
  return (
    <Row class="ads-scope-filters">
      <FilterSelect<string>
        label={lang('Platform', 'Jukwaa')}
        value={chosen}
        onChange={choosePlatform}
        options={[
          { value: '', label: lang('All platforms', 'Majukwaa yote') },
          ...platforms.map((value) => ({ value, label: platformLabel(value) })),
        ]}
      />
      {offered.length > 1 && (
        <FilterSelect
          label={lang('Ad account', 'Akaunti ya matangazo')}
          value={chosenAccount()?.adAccountId ?? ''}
          onChange={(id) => (accountFilter().value = id)}
          options={[
            { value: '', label: lang('All accounts', 'Akaunti zote') },
            ...offered.map((account) => ({
              value: account.adAccountId,
              label: dotted(!chosen && platformLabel(account.platform), accountName(account)),
            })),
          ]}
        />
      )}
      {withDates && (
        <PeriodPicker
          label={lang('Date range', 'Kipindi')}
          options={periodOptions()}
          value={unfinished.value ?? periodChoice.value}
          onChange={choosePeriod}
        />
      )}
      {withDates && unfinished.value && (
        <Text size="small" tone="warning">
          {lang('Pick both start and end dates', 'Chagua tarehe ya kuanza na ya mwisho')}
        </Text>
      )}
    </Row>
  );
}
