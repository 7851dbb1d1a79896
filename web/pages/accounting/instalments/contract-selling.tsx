/*
 * Draws the contract selling screen: a tab bar with the body of the open tab below it. The open
 * tab is held in the imported `openTab` signal, which View reads to pick a component from BODIES,
 * so writing the signal switches the body. Every body sits behind the loading of `contracts`, the
 * settings tab included.
 */
import type { ComponentType } from 'preact';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { createAction } from '../frame/create-action.ts';
import { Collections } from './collections.tsx';
import { ContractList } from './contract-list.tsx';
import { contracts, dashboard } from './instalment-requests.ts';
import { openTab, type Tab } from './open-tab.ts';
import { Overview } from './overview.tsx';
import { PlanList } from './plan-list.tsx';
import { ReceiptList } from './receipt-list.tsx';
import { SettingsForm } from './settings-form.tsx';

/**
 * Typed by Tab, so a new tab does not compile until it has a body here. Its entry in the tab bar's
 * options is a separate list to extend.
 */
const BODIES: Record<Tab, ComponentType> = {
  overview: Overview,
  contracts: ContractList,
  collections: Collections,
  receipts: ReceiptList,
  plans: PlanList,
  settings: SettingsForm,
};

/**
 * The Collections count adds both dashboard lists: three overdue and two due today give 5. A sum
 * of zero becomes undefined, so no "0" is passed, and the same happens before the dashboard has
 * data.
 */
export function View() {
  const Body = BODIES[openTab.value];
  const { overdue = [], dueToday = [] } = dashboard.data ?? {};
  return (
    <Screen
      id="tab-contract-sales"
      title={lang('Contract Selling', 'Mauzo kwa Mkataba')}
      description={lang(
        'Sell on a written contract: a deposit, then fixed instalments.',
        'Uza kwa mkataba wa maandishi: malipo ya awali, kisha marejesho.',
      )}
      mainAction={createAction('openNewContractSale')}
    >
      <Tabs
        label={lang('Contract selling', 'Mauzo kwa mkataba')}
        value={openTab.value}
        onChange={async (tab) => {
          // The signal is written only after mayLeaveForms agrees. On a refusal it keeps its
          // value, so the tab bar and the body both stay where they were.
          if (await mayLeaveForms()) openTab.value = tab;
        }}
        options={[
          { value: 'overview', label: WORDS.overview() },
          { value: 'contracts', label: lang('Contracts', 'Mikataba') },
          {
            value: 'collections',
            label: lang('Collections', 'Makusanyo'),
            count: overdue.length + dueToday.length || undefined,
          },
          { value: 'receipts', label: lang('Receipts', 'Risiti') },
          { value: 'plans', label: lang('Plans', 'Mipango') },
          { value: 'settings', label: WORDS.settings() },
        ]}
      />
      <Loaded
        resource={contracts}
        loading={<Text tone="neutral">{lang('Loading contracts…', 'Inapakia mikataba…')}</Text>}
      >
        {() => <Body />}
      </Loaded>
    </Screen>
  );
}
