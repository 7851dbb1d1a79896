/*
 * Lays out one set of figures in labelled groups: first the rates worked out here, then the
 * metrics that the catalogue lists for the platform. Money needs a single currency, which
 * soleSpend decides; without one the amount reads "—".
 */
import type { Metric } from '#contract/ads-manager/insight.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { metricCatalogue } from './figure-scope.ts';
import { clickRate, type Figures, metricValue, percentText, soleSpend } from './figures.ts';

const METRIC_GROUPS = vocabulary<string>({
  delivery: ['Delivery', 'Ufikishaji'],
  engagement: ['Engagement', 'Miitikio'],
  video: ['Video', 'Video'],
  messaging: ['Messaging', 'Ujumbe'],
  conversions: ['Conversions', 'Hatua zilizokamilika'],
});

function rates(figures: Figures) {
  const { impressions, clicks, metrics } = figures;
  const spend = soleSpend(figures);
  // Gives "—" when there is no single currency, and for a count of 0, which would divide by zero.
  // For the cost per 1,000, a spend of 5,000 over 2,500 impressions is 5,000 / 2.5 = 2,000.
  const costPer = (count: number) => (spend && count ? formatMoney(spend.amount / count, spend.currency) : '—');
  // Without link clicks or impressions the last entry is `false` and stays in the list. With 40
  // link clicks in 2,000 impressions it reads "2.00%".
  return [
    { label: 'CTR', value: impressions ? percentText(clickRate(figures)) : '—' },
    { label: lang('Cost per click', 'Gharama kwa mbofyo'), value: costPer(clicks) },
    { label: lang('Cost per 1,000 impressions', 'Gharama kwa maonyesho 1,000'), value: costPer(impressions / 1000) },
    !!metrics.linkClicks &&
      impressions > 0 && {
        label: lang('Link CTR', 'CTR ya kiungo'),
        value: percentText((metrics.linkClicks / impressions) * 100),
      },
  ];
}

function metricText(metric: Metric, figures: Figures): string {
  const { format } = metric;
  const value = metricValue(metric, figures);
  // Takes in both a zero and a metric that was never reported. A metric that cannot be summed and
  // has no value does not get here, because AllStats leaves it out.
  if (!value) return '0';
  if (format !== 'money') return formatNumber(value, format === 'decimal' ? 2 : 0);
  // A money metric carries no currency of its own, so it borrows that of the spend.
  const spend = soleSpend(figures);
  return spend ? formatMoney(value, spend.currency) : '—';
}

/** The rates, then all that the platform reports, group by group. */
export function AllStats({ figures, platform }: { figures: Figures; platform: string }) {
  // Metrics that add up are listed even at zero; the others, such as people reached, only with a
  // value other than zero. Until the catalogue has loaded this is empty, and the rates stand
  // alone.
  const reported = (metricCatalogue.data?.metrics ?? []).filter(
    (metric) => metric.platforms.includes(platform) && (metric.additive !== false || metricValue(metric, figures)),
  );
  const factOf = (metric: Metric) => ({
    label: lang(metric.label, metric.labelSw ?? metric.label),
    value: (
      <span title={metric.hint} class={metricValue(metric, figures) ? undefined : 'muted'}>
        {metricText(metric, figures)}
      </span>
    ),
  });
  // A Set keeps the order in which values first came in and drops repeats, so the known groups
  // keep their order. Groups left without facts are dropped when drawing.
  const groups = [
    { label: lang('Rates', 'Viwango'), facts: rates(figures) },
    // A group that is not known here comes last.
    ...[...new Set([...METRIC_GROUPS.values, ...reported.map(({ group }) => group)])].map((value) => ({
      label: inWords(METRIC_GROUPS.label(value)),
      facts: reported.filter(({ group }) => group === value).map(factOf),
    })),
  ];
  return (
    <Stack>
      {groups
        .filter(({ facts }) => facts.length > 0)
        .map(({ label, facts }) => (
          <Stack key={label} gap="tight">
            <Text strong size="small">
              {label}
            </Text>
            <Facts facts={facts} layout="rows" />
          </Stack>
        ))}
    </Stack>
  );
}
