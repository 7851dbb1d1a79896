/*
 * Sets up the shared kind screen for contracts, adding two figures and a status filter. The
 * figures are worked out from the whole list that the screen hands over, while columns, badge and
 * row actions come from contractKind.
 */
import { contractedQuantity } from '#contract/farming/scheme.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { contractStatuses } from '../scheme-terms.ts';
import { KindScreen } from './kind-list.tsx';
import { contractKind, isActive, isTerminated } from './record-kinds.ts';

export function View() {
  return (
    <KindScreen
      kind={contractKind}
      tab="contracts"
      title={lang('Contracts', 'Mikataba')}
      description={lang(
        'Open a contract to see farmer, plot, crop, pricing, recovery, and settlement context.',
        'Fungua mkataba uone mkulima, kitalu, zao, bei na makato.',
      )}
      form={{ label: lang('New Contract', 'Mkataba Mpya'), type: 'contract' }}
      figures={(contracts) => {
        // Terminated contracts count as 0. With an active one of 100, a draft of 50 and a
        // terminated one of 30, the target is 150, the active count is 1 and the caption still
        // says 3 in total. A target of 0 is passed on as undefined, so the card gets no value.
        const target = sumBy(contracts, (contract) => (isTerminated(contract) ? 0 : contractedQuantity(contract)));
        return [
          {
            label: lang('Active contracts', 'Mikataba hai'),
            value: contracts.filter(isActive).length,
            caption: lang(`${contracts.length} total`, `jumla ${contracts.length}`),
          },
          {
            label: lang('Target output', 'Lengo la mavuno'),
            value: target ? formatQuantity(target) : undefined,
            caption: lang('without terminated ones', 'bila iliyositishwa'),
          },
        ];
      }}
      filters={[
        {
          id: 'cfContractStatusFilter',
          label: WORDS.status(),
          all: lang('All statuses', 'Hali zote'),
          options: contractStatuses.options(),
          // Lower-cased as the badge and isActive do it, so 'Active' and 'active' fall under one
          // filter option.
          value: (contract) => contract.status?.toLowerCase(),
        },
      ]}
      emptyTitle={lang('No contracts found', 'Hakuna mikataba')}
      empty={lang(
        'Use + New Contract to create one or change the filter.',
        'Tumia + Mkataba Mpya kuunda mmoja au badilisha kichujio.',
      )}
    />
  );
}
