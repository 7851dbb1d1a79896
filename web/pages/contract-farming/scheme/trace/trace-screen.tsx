/*
 * Lays out the traceability section: two cards on top, then the search form and the chain it
 * found. It keeps no state of its own and reads the trace and traceType signals, which the form
 * and runTrace change.
 */
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { trace, TraceChain, traceFailure, TraceForm, traceType, traceTypes } from './trace-search.tsx';

function searchState(): string {
  // Loading is asked first, because a running search still carries the result before it.
  const { loading, failed, result } = trace.value;
  if (loading) return lang('loading...', 'inapakia...');
  if (failed) return traceFailure();
  return result ? lang('latest result', 'matokeo ya mwisho') : lang('ready to search', 'tayari kutafuta');
}

export function View() {
  const { result } = trace.value;
  // The former count stays while a new search runs; after a failure there is no result, and it
  // falls to 0.
  const steps = result?.chain.length ?? 0;
  return (
    <Screen id="cf-tab-trace" title={lang('Traceability', 'Historia')}>
      <KpiStrip>
        <KpiCard
          label={lang('Trace type', 'Aina ya historia')}
          value={traceTypes.label(traceType.value)}
          caption={lang('farmer to payout chain', 'kutoka mkulima hadi malipo')}
        />
        <KpiCard label={lang('Chain depth', 'Idadi ya hatua')} value={steps} caption={searchState()} />
      </KpiStrip>
      <Card
        title={lang(`History chain (${steps})`, `Mfuatano wa historia (${steps})`)}
        description={
          result
            ? lang('Linked records returned by traceability', 'Rekodi zinazohusiana')
            : lang('Enter a reference and run trace', 'Weka kumbukumbu kisha tafuta')
        }
      >
        <TraceForm />
        <TraceChain />
      </Card>
    </Screen>
  );
}
