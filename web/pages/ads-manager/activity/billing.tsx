/*
 * Shows what was spent on ads in the chosen scope and dates, next to two fixed cards about AI
 * usage and the spend ceiling. The spend card, its drawer and the table by platform draw on the
 * same insights resource, so a change of filter moves them together. The fixed cards fetch
 * nothing: their values and policies are texts written here.
 */
import { ShieldCheck, Sparkles, Wallet } from 'lucide-preact';
import { platformLabel } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { KpiCard, KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { currencyMode } from '../dashboard/figure-drawer.tsx';
import { insightsInView, rangeText } from '../figures/figure-period.ts';
import { scopeCurrency } from '../figures/figure-scope.ts';
import type { Figures, Insights } from '../figures/figures.ts';
import { ScopeFilters } from '../figures/scope-filters.tsx';
import { formatSpends } from '../frame/ads-money.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { DrawerSection, openInfoDrawer } from '../frame/info-drawer.tsx';
import { scopeName } from '../settings/fixed-settings.tsx';

/**
 * These wordings are functions so that lang runs at each use; as constants they would keep the
 * language in force when the module was loaded.
 */
const billingWord = () => lang('Billing', 'Malipo');
const spendTitle = () => lang('Ad spend (reported)', 'Matumizi ya matangazo (yaliyoripotiwa)');
const ownerWord = () => lang('Billing owner', 'Anayetoza');
/**
 * The same answer for each platform row and for the spend drawer, as it takes no account of the
 * row it is given.
 */
const ownerText = () => lang('Platform charges own funding source', 'Jukwaa hutoza chanzo chako cha fedha');
/**
 * Formats totals and single platforms alike, with the currency of the current scope, so the card,
 * the drawer and the table present money in one way.
 */
const spendOf = ({ spends }: Figures) => formatSpends(spends, scopeCurrency());

/**
 * Takes the insights that the card was showing when it was clicked, so the amount and the row
 * count in the drawer belong to one response. The date range is read separately, through
 * rangeText.
 */
function openSpendDrawer({ totals, rowCount }: Insights) {
  return openInfoDrawer(() => ({
    kind: billingWord(),
    title: spendTitle(),
    rows: [
      [ADS_WORDS.spend(), spendOf(totals)],
      [lang('Currency mode', 'Sarafu'), currencyMode(totals)],
      [lang('Rows counted', 'Mistari iliyohesabiwa'), rowCount],
      [ownerWord(), ownerText()],
      [ADS_WORDS.dateRange(), rangeText()],
    ],
  }));
}

/**
 * Shared by the two fixed cards. Title, value and policy come from the caller; the scope and the
 * note that ad spend is billed directly by the platform are the same for both.
 */
function openPolicyDrawer(title: string, value: string, policy: string) {
  return openInfoDrawer(() => ({
    kind: billingWord(),
    title,
    rows: [
      [ADS_WORDS.currentValue(), value],
      [ADS_WORDS.scope(), scopeName()],
      [
        lang('Ad spend billing', 'Malipo ya matangazo'),
        lang('Direct on platform funding source', 'Moja kwa moja kwenye chanzo cha fedha cha jukwaa'),
      ],
    ],
    children: <DrawerSection title={lang('Policy', 'Sera')}>{policy}</DrawerSection>,
  }));
}

export function View() {
  // Named here because two of these texts are used twice, on the card and in its drawer, which
  // keeps the two from drifting apart. They are read inside the view so that a new render picks up
  // the current language.
  const [aiUsage, metered, ceiling] = [
    lang('AI usage', 'Matumizi ya AI'),
    lang('Metered', 'Yanapimwa'),
    lang('Spend ceiling', 'Kikomo cha matumizi'),
  ];
  const aiPolicy = lang(
    'Copy, blueprints and research are measured separately from platform ad spend.',
    'Maandishi, mipango na utafiti hupimwa tofauti na matumizi ya matangazo.',
  );
  // Explains a limit that the server applies. Nothing on this page compares spend with it, and the
  // drawer shows the setting's name in place of an amount.
  const ceilingPolicy = lang(
    'Server-side guardrail used by the AI operator before any launch or budget action.',
    'Kinga ya seva ambayo AI huifuata kabla ya uzinduzi au badiliko lolote la bajeti.',
  );
  // The filters set the scope and dates that insightsInView answers for. The table turns its
  // byPlatform entries into pairs of platform and figures, so the platform serves as the row key
  // and a period without entries shows the empty text.
  return (
    <Screen title={billingWord()} controls={<ScopeFilters withDates />}>
      <KpiStrip>
        <LoadedKpi
          label={spendTitle()}
          icon={Wallet}
          resource={insightsInView()}
          figures={(insights) => ({ value: spendOf(insights.totals), onClick: () => openSpendDrawer(insights) })}
        />
        <KpiCard
          label={aiUsage}
          icon={Sparkles}
          value={metered}
          onClick={() => openPolicyDrawer(aiUsage, metered, aiPolicy)}
        />
        <KpiCard
          label={ceiling}
          icon={ShieldCheck}
          value={lang('Server-managed', 'Huwekwa na seva')}
          onClick={() => openPolicyDrawer(ceiling, 'ADS_MAX_DAILY_BUDGET_TZS', ceilingPolicy)}
        />
      </KpiStrip>
      <RecordList<[string, Figures]>
        source={partOf(insightsInView(), ({ byPlatform }) => [...byPlatform])}
        rowKey={([platform]) => platform}
        search={false}
        columns={[
          textColumn(ADS_WORDS.platform(), ([platform]) => platformLabel(platform), { strong: true }),
          textColumn(ownerWord(), ownerText, { phone: 'double' }),
          textColumn(ADS_WORDS.spend(), ([, figures]) => spendOf(figures), { align: 'end' }),
        ]}
        empty={lang('Nothing was spent in this period.', 'Hakuna matumizi katika kipindi hiki.')}
      />
    </Screen>
  );
}
