/*
 * Follows coffee release orders from what was ordered to what has left. The first tab shows each
 * order with its ordered, released and outstanding kg, taken from the shared releases source, and
 * offers a fulfilment form while something is outstanding. The second tab lists the individual
 * fulfilments, which carry the order's reference.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { CorrectableList } from '../../corrections/correctable-list.tsx';
import { fillIn } from '../../forms/form-details.ts';
import { flowAction } from '../../forms/open-flow.ts';
import { detailColumn, figureColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { releases } from '../frame/coffee-log.ts';
import type { releaseProgress } from '../frame/roll-ups.ts';
import { tabName } from '../frame/tab-names.ts';
import { HEADS, releaseStates } from '../frame/terms.ts';
import { batchColumn, typePanel } from './record-panel.tsx';

/**
 * A row is a roll-up and not a record, so rowKey and target both point to the order inside it: a
 * correction applies to the order, not to its fulfilments. The Fulfil form opens with the order's
 * reference and the outstanding kg filled in. With 400 kg outstanding it starts at "400"; at 0 the
 * action is left out.
 */
function OrderList() {
  useFresh(releases, 30_000);
  return (
    <CorrectableList<ReturnType<typeof releaseProgress>[number]>
      source={releases}
      rowKey={({ order }) => order.actionId}
      target={({ order }) => order}
      empty={lang('No release orders yet.', 'Bado hakuna oda za kutoa.')}
      rowActions={({ reference, outstanding }) => [
        outstanding > 0 &&
          flowAction('coffee-release-fulfil', lang('Fulfil', 'Toa'), {
            'Release ref': reference,
            ...fillIn({}, 'Release ref', { 'Released kg': String(outstanding) }),
          }),
      ]}
      columns={[
        textColumn(lang('Buyer', 'Mnunuzi'), ({ order }) => detailText(order.details, 'Buyer'), {
          strong: true,
          // The reference under the buyer is the one the Fulfil action passes on, so a row can be
          // matched by eye with the fulfilments in the other tab.
          detail: ({ reference }) => reference,
        }),
        textColumn(HEADS.grade(), ({ order }) => detailText(order.details, 'Grade')),
        numberColumn(lang('Ordered kg', 'Kilo zilizoagizwa'), ({ ordered }) => ordered),
        numberColumn(lang('Released kg', 'Kilo zilizotolewa'), ({ shipped }) => shipped),
        numberColumn(HEADS.outstanding(), ({ outstanding }) => outstanding, { strong: true }),
        dateColumn(lang('Required by', 'Inahitajika'), ({ order }) => detailText(order.details, 'Required date')),
        badgeColumn(WORDS.status(), ({ state }) => releaseStates.look(state)),
      ]}
    />
  );
}

/**
 * The orders panel is written out by hand because its rows are not plain records. It therefore
 * skips the phase check in typePanel and stays when the fulfilment tab is dropped.
 */
export function View() {
  return (
    <RecordTabs
      title={tabName('coffee-releases')}
      panels={[
        {
          id: 'orders',
          label: lang('Orders', 'Oda'),
          form: { flow: 'coffee-release-order', label: lang('New release order', 'Oda mpya ya kutoa') },
          content: <OrderList />,
        },
        typePanel('coffee-release-fulfil', [
          detailColumn('Release ref', 'Kumb. ya oda', { strong: true }),
          batchColumn(),
          figureColumn('Released kg', 'Kilo zilizotolewa'),
          figureColumn('Bag count', 'Magunia'),
          detailColumn('Vehicle reg', 'Namba ya gari'),
        ]),
      ]}
    />
  );
}
