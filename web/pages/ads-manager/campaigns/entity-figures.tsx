/*
 * Shows the key figures of one campaign, ad set or ad, with the full statistics folded below. The
 * figures come from the insights shared by the whole console and are looked up by id, so opening
 * another page asks for nothing here.
 */
import { lang } from '#core/language.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { AllStats } from '../figures/all-stats.tsx';
import { allInsights, metricCatalogue } from '../figures/figure-scope.ts';
import { resultSummary, resultsWord } from '../figures/results.ts';
import { formatCompact, formatSpends } from '../frame/ads-money.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';

export function EntityFigures({
  id,
  platform,
  currency = 'TZS',
}: {
  id: string;
  platform: string;
  /**
   * May be undefined, as when the account is not known; the default above then applies.
   */
  currency: string | undefined;
}) {
  // Undefined while the insights load and for an entity without figures. Both show dashes, so that
  // unknown is not mistaken for 0.
  const figures = allInsights().data?.byEntity.get(id);
  const summary = figures && resultSummary(metricCatalogue.data, figures);
  // The unit after the cost in the caption, which is left out when there is no cost.
  const per = summary?.isPerThousand ? lang('per 1,000', 'kwa 1,000') : lang('each', 'kila moja');
  return (
    <>
      <KpiStrip compact>
        <KpiCard label={lang('Spent', 'Imetumika')} value={figures ? formatSpends(figures.spends, currency) : '—'} />
        <KpiCard label={lang('Seen', 'Imeonekana')} value={figures ? formatCompact(figures.impressions) : '—'} />
        <KpiCard label={ADS_WORDS.clicks()} value={figures ? formatCompact(figures.clicks) : '—'} />
        <KpiCard
          label={summary?.label ?? resultsWord()}
          value={summary?.value ?? '—'}
          caption={summary?.cost ? `${summary.costText} ${per}` : undefined}
        />
      </KpiStrip>
      {figures && metricCatalogue.data && (
        <details>
          <summary>{lang('All stats', 'Takwimu zote')}</summary>
          <AllStats figures={figures} platform={platform} />
        </details>
      )}
    </>
  );
}
