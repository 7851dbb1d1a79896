/*
 * Sets up the shared kind screen for farmers, with a search box and two figures. One figure comes
 * from the farmers handed over, the other from the separately loaded contracts.
 */
import { lang } from '#core/language.ts';
import { contracts } from '../scheme-data.ts';
import { KindScreen } from './kind-list.tsx';
import { farmerKind, isActive } from './record-kinds.ts';

export function View() {
  return (
    <KindScreen
      kind={farmerKind}
      tab="farmers"
      title={lang('Farmers', 'Wakulima')}
      description={lang(
        'Open a farmer to inspect contracts, inputs, visits, and payments.',
        'Fungua mkulima uone mikataba, pembejeo, ziara na malipo yake.',
      )}
      form={{ label: lang('New Farmer', 'Mkulima Mpya'), type: 'new-farmer' }}
      figures={(farmers) => {
        // Matches the exact word 'Complete'; a farmer with no status or another spelling is left
        // out of the count.
        const known = farmers.filter(({ kycStatus }) => kycStatus === 'Complete').length;
        // Contracts may arrive later than farmers. Until then the optional chain gives undefined,
        // so the card has no value, where a 0 would claim that there are no active contracts.
        return [
          {
            label: lang('Farmers', 'Wakulima'),
            value: farmers.length,
            caption: lang(`${known} KYC complete`, `${known} wamekamilisha KYC`),
          },
          {
            label: lang('Active contracts', 'Mikataba hai'),
            value: contracts.data?.filter(isActive).length,
            caption: lang('linked to farmer records', 'ya wakulima hawa'),
          },
        ];
      }}
      searchId="cfFarmerSearch"
      search={lang('Search farmers...', 'Tafuta wakulima...')}
      emptyTitle={lang('No farmers yet', 'Bado hakuna wakulima')}
      empty={lang('Use + New to register the first farmer.', 'Tumia + Mpya kusajili mkulima wa kwanza.')}
    />
  );
}
