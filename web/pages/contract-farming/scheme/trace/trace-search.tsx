/*
 * Searches the history of one farmer, contract, intake or settlement and shows the chain of steps
 * that comes back. The form writes the type and the reference into signals, and runTrace reads
 * them, calls the server and puts the outcome into trace. TraceChain draws the steps, or leaves it
 * to NoChain to say why there are none. As the state lives in the module, every place that shows
 * it shows the same search.
 */
import { signal } from '@preact/signals';
import { Route } from 'lucide-preact';
import type { TraceResult } from '#contract/farming/workspace.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Toolbar } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { serverWords, withDays } from '../server-words.ts';

export const traceTypes = vocabulary({
  farmer: ['Farmer', 'Mkulima'],
  contract: ['Contract', 'Mkataba'],
  intake: ['Intake', 'Mapokezi'],
  settlement: ['Settlement', 'Malipo'],
});

export const traceType = signal('farmer');
const reference = signal('');

/** One search, which the Traceability section and the dashboard both show. */
export const trace = signal<{ loading?: boolean; failed?: boolean; result?: TraceResult | undefined }>({});

/**
 * Number of the newest search, by which runTrace knows a reply that came too late.
 */
let latestSearch = 0;

/**
 * The form calls this without arguments and so searches for what its fields hold. Arguments given
 * by another caller are written into the same signals, so the form then shows them.
 */
export async function runTrace(entityType = traceType.value, entityId = reference.value): Promise<void> {
  const search = ++latestSearch;
  traceType.value = entityType;
  reference.value = entityId.trim();
  // The former result is kept while loading, so its steps stay on screen until the reply; an
  // earlier failure is dropped.
  trace.value = { loading: true, result: trace.value.result };
  const reply = await companyData.call('GET /contract-farming/traceability', {
    query: { entityType, entityId: reference.value },
  });
  // If search 2 starts while search 1 is still waiting, latestSearch is 2 and the reply to 1 is
  // dropped. Without this a slow early reply could replace the newer result.
  if (search !== latestSearch) return;
  const { chain, generatedAt } = (reply.ok && reply.data) || {};
  // A refused call and a reply without a chain both count as failed. An empty chain is still a
  // result, which NoChain reports as "No chain returned."
  trace.value = chain ? { result: { chain, generatedAt } } : { failed: true };
}

export const traceFailure = () =>
  lang('Traceability service is unavailable. Please retry.', 'Huduma ya historia haipatikani. Tafadhali jaribu tena.');

export function TraceForm() {
  function submit(event: Event) {
    // Keeps the browser from sending the form itself, which would load the page anew.
    event.preventDefault();
    void runTrace();
  }
  return (
    <form onSubmit={submit}>
      <Toolbar>
        <FilterSelect
          id="traceEntityType"
          label={lang('Type', 'Aina')}
          options={traceTypes.options()}
          value={traceType.value}
          onChange={(type) => (traceType.value = type)}
        />
        <SearchBox
          id="traceEntityId"
          sendsForm
          value={reference.value}
          onInput={(typed) => (reference.value = typed)}
          placeholder={lang('Farmer, delivery, or payment ID', 'Mkulima, namba ya mapokezi au ya malipo')}
        />
        <Button type="submit" variant="primary" busy={trace.value.loading}>
          {lang('Find History', 'Tafuta Historia')}
        </Button>
      </Toolbar>
    </form>
  );
}

function NoChain() {
  const { loading, failed, result } = trace.value;
  if (loading) return <EmptyState compact>{lang('Loading trace chain…', 'Inapakia historia…')}</EmptyState>;
  if (failed) {
    return (
      <EmptyState compact tone="danger" icon={Route} title={lang('Trace unavailable', 'Historia haipatikani')}>
        {traceFailure()}
      </EmptyState>
    );
  }
  return (
    <EmptyState compact icon={Route} title={lang('No trace loaded yet', 'Bado hakuna historia')}>
      {result
        ? lang('No chain returned.', 'Hakuna historia iliyopatikana.')
        : lang(
            'Enter a reference and tap Find History to see the full story from farmer through agreement, visits, inputs, harvest delivery, and payment.',
            'Weka kumbukumbu kisha gusa Tafuta Historia uone kila hatua: mkulima, mkataba, ziara, pembejeo, mavuno na malipo.',
          )}
    </EmptyState>
  );
}

export function TraceChain() {
  const chain = trace.value.result?.chain ?? [];
  // With steps from an earlier search, those stay visible during the next one; the loading text
  // appears only where there were none.
  if (chain.length === 0) return <NoChain />;
  return (
    <Timeline
      label={lang('History chain', 'Mfuatano wa historia')}
      entries={chain.map(({ label, value }, index) => {
        const step = lang(`Step ${index + 1}`, `Hatua ${index + 1}`);
        // A step without a label is titled by its number, counted from 1. In the detail the days
        // are rewritten last, so serverWords looks up the text as the server sent it.
        return {
          title: serverWords(label) || step,
          time: step,
          detail: withDays(serverWords(value)) || lang('Trace event', 'Tukio'),
          tone: 'success',
        };
      })}
    />
  );
}
