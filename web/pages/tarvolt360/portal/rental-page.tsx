/*
 * Connects the shared rental desk to the portal's availability and booking requests, adding the
 * company from the page's address to both.
 */
import { lang } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { RentalDesk } from '#features/rental-desk/rental-desk.tsx';
import { VisitorPage } from '#shell/portal/visitor-page.tsx';

const { call } = createModuleData();
/**
 * Absent becomes `undefined`, not `null`. In the availability query `company` stands after the
 * spread, so the address wins over a `company` in the search itself.
 */
const company = new URLSearchParams(location.search).get('company') ?? undefined;

export function View() {
  return (
    <VisitorPage
      service="Tarvolt 360 Rental"
      title={lang('Hire a vehicle', 'Kodi gari')}
      subtitle={lang(
        'Choose your dates and a vehicle. We confirm by phone.',
        'Chagua tarehe na gari. Tutathibitisha kwa simu.',
      )}
    >
      <RentalDesk
        search={(search) =>
          call('GET /tarvolt360/customer-portal/rental/availability', { query: { ...search, company } })
        }
        book={(body) => call('POST /tarvolt360/customer-portal/rental/booking-requests', { query: { company }, body })}
      />
    </VisitorPage>
  );
}
