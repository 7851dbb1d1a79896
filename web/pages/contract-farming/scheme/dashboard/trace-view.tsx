/*
 * Lays out the history screen: two figures on top, then the search form and its chain beside a
 * fixed explanation. It keeps no state and sends no request of its own. The type and the result
 * are read from the trace search module, which also supplies TraceForm and TraceChain, so the
 * figures and the chain describe the same search.
 */
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { trace, TraceChain, TraceForm, traceType, traceTypes } from '../trace/trace-search.tsx';

/**
 * Fixed text that reads no data, so it is the same before and after a search. It makes promises
 * about behaviour elsewhere, such as missing steps being named and accepted deliveries becoming
 * lots; if that behaviour changes, both languages here must change too.
 */
function HowItWorks() {
  return (
    <Card title={lang('How history works here', 'Jinsi historia inavyofanya kazi')}>
      <ItemList>
        <Item
          title={lang('One search shows the full story', 'Utafutaji mmoja huonyesha yote')}
          detail={lang(
            'Enter a farmer, delivery ID, or payment ID to see linked records from registration to payout.',
            'Weka mkulima, namba ya mapokezi au ya malipo uone rekodi kuanzia usajili hadi malipo.',
          )}
        />
        <Item
          title={lang('Live only', 'Rekodi halisi tu')}
          detail={lang(
            'No seeded demo data. If a step has no record yet, the chain tells you exactly which step is missing.',
            'Hatua isiyo na rekodi bado huonyeshwa wazi kwenye mfuatano.',
          )}
        />
        <Item
          title={lang('Links to factory work', 'Inaunganika na kiwanda')}
          detail={lang(
            'Accepted deliveries become raw material lots. Once a lot is used in factory work, the Manufacturing history page continues the story.',
            'Mavuno yaliyokubaliwa huwa malighafi. Yakitumika kiwandani, historia ya Uzalishaji huendeleza mfuatano.',
          )}
        />
      </ItemList>
    </Card>
  );
}

/**
 * Before a search there is no result, so the depth shows 0; a chain of five steps shows 5.
 * loadWorkspace skips the trace view, so nothing drawn here may count on a current workspace
 * reply.
 */
export function TraceView() {
  return (
    <>
      <KpiStrip>
        <KpiCard
          label={lang('Type', 'Aina')}
          value={traceTypes.label(traceType.value)}
          caption={lang(
            'History follows farmer → agreement → visits → inputs → delivery → payment.',
            'Mkulima → mkataba → ziara → pembejeo → mavuno → malipo.',
          )}
        />
        <KpiCard
          label={lang('Chain Depth', 'Idadi ya Hatua')}
          value={trace.value.result?.chain.length ?? 0}
          caption={lang('Derived live from recorded events.', 'Kutokana na matukio yaliyorekodiwa.')}
        />
      </KpiStrip>
      <Grid columns="main-side" align="start">
        <Card
          id="traceChain"
          title={lang('Farmer History', 'Historia ya Mkulima')}
          description={lang(
            'Farmer → plot → agreement → visit → inputs → harvest delivery → inventory lot → payment',
            'Mkulima → kitalu → mkataba → ziara → pembejeo → mavuno → stoki → malipo',
          )}
        >
          <TraceForm />
          <TraceChain />
        </Card>
        <HowItWorks />
      </Grid>
    </>
  );
}
