/*
 * Lets a visitor see which vehicles a company has free, with prices, and ask to book one. Both
 * public routes turn the `company` of the query into a tenant context with `deskOf` and do the
 * rest within it. A request goes through `availability` once more, so it meets the same conditions
 * as the offer did. What is left behind is a draft booking, its documents and a reminder for the
 * staff.
 */
import type * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import type { Availability, RentalSearch } from '#contract/fleet/portal-requests.ts';
import { bookingRequestInput, searchInput } from '#contract/fleet/rental/rental-inputs.ts';
import { hireDays, momentOf, rateOf } from '#contract/fleet/rental/rental-pricing.ts';
import { headOffice } from '#server/platform/company/locations.ts';
import { companies } from '#server/platform/company/members.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { validate } from '#server/platform/validate.ts';
import { recordsOf, reminders, settingValue } from '../fleet-store.ts';
import { createRecord } from '../register.ts';
import { clashingBookings, requirePeriod } from './bookings.ts';

/**
 * An unknown company and a desk that is switched off get the same answer, so a visitor can't tell
 * which it was. A visitor belongs to no branch, so the head office stands in as the home branch.
 */
export function deskOf(services: Services, tenantId = ''): TenantContext {
  const tenant = forTenant(services, tenantId);
  if (companies.count(tenant) === 0 || !settingValue(tenant, 'rental', 'publicDeskEnabled', true)) {
    refuse(404, 'rental_desk_not_found', [
      'Open the rental desk with the link that the company gave you.',
      'Fungua ukurasa huu kwa kiungo ulichopewa na kampuni.',
    ]);
  }
  return { ...tenant, homeBranchId: headOffice(tenant).branchId };
}

/** The vehicles that have a rate and are free, at the company's prices. */
export function availability(context: TenantContext, search: RentalSearch): Availability {
  requirePeriod(search);
  // A pickup may lie up to an hour back, which leaves time to fill in the form: at 10:00, one at
  // 09:00 still passes and one at 08:59 is refused.
  if (momentOf(search.pickupAt) < now().getTime() - HOUR_MS)
    refuse(400, 'pickup_in_the_past', [
      'Choose a pickup that is still to come.',
      'Chagua muda wa kuchukua ambao bado haujafika.',
    ]);
  const durationDays = hireDays(search);
  const plans = recordsOf('rental_rate_plan').list(context);
  const taken = new Set(clashingBookings(context, search).map(({ vehicleId }) => vehicleId));
  const vehicles = recordsOf('vehicle')
    .list(context)
    .flatMap((vehicle) => {
      const { vehicleId, plateNumber, make, model, vehicleType } = vehicle;
      const rate = rateOf(vehicle, plans, search.rentalType);
      // Only the vehicle's side is put in lower case, so the search has to bring its type in lower
      // case already.
      const isWanted = !search.vehicleType || vehicleType?.toLowerCase() === search.vehicleType;
      // A missing or zero daily rate leaves the vehicle out instead of offering it for nothing.
      // One that is in use now stays in, as only the days searched for matter.
      if (!rate?.dailyRate || !isWanted || taken.has(vehicleId) || vehicle.status === 'maintenance') return [];
      // At 100,000 a day, a hire of three days is estimated at 300,000. The deposit is given apart
      // and is not part of that sum.
      const terms = {
        rentalType: rate.rentalType ?? search.rentalType,
        ratePlanName: rate.name,
        estimatedTotalAmount: rate.dailyRate * durationDays,
        depositAmount: rate.depositAmount ?? 0,
      };
      return { vehicleId, plateNumber, make, model, vehicleType, ...terms };
    });
  return { ...search, durationDays, vehicles };
}

export function requestBooking(
  context: TenantContext,
  { kycDocuments, ...request }: v.InferOutput<typeof bookingRequestInput> & { customerId?: string | undefined },
) {
  // Another booking may have been confirmed since the visitor saw the offer, so the vehicle is
  // looked for again among the free ones.
  if (!availability(context, request).vehicles?.some(({ vehicleId }) => vehicleId === request.vehicleId)) {
    refuse(409, 'vehicle_not_available', [
      'This vehicle is no longer free for those days.',
      'Gari hili limeshachukuliwa kwa siku hizo.',
    ]);
  }
  // The form may send a time without a zone. Bookings store the full moment in UTC.
  const [pickupAt, returnAt] = [request.pickupAt, request.returnAt].map((moment) =>
    new Date(momentOf(moment)).toISOString(),
  );
  // `status` comes after the spread, so no request can choose its own.
  const { bookingId, bookingNumber, customerName, branchId } = createRecord(context, 'rental_booking', {
    ...request,
    pickupAt,
    returnAt,
    status: 'draft',
  });
  // The documents come second because they need the id of the booking.
  for (const document of kycDocuments) createRecord(context, 'rental_kyc_document', { ...document, bookingId });
  // The reminder carries the branch of the booking, which decides who gets to see it.
  reminders.insert(context, {
    eventName: 'rental.booking_requested',
    title: inBoth(['Booking requested', 'Ukodishaji umeombwa']),
    body: `${bookingNumber} · ${customerName}`,
    branchId,
  });
  return { booking: { bookingNumber } };
}

export const rentalDeskRoutes = [
  servePublic('GET /tarvolt360/customer-portal/rental/availability', (context) =>
    availability(deskOf(context, context.query.company), validate(searchInput, context.query)),
  ),
  servePublic('POST /tarvolt360/customer-portal/rental/booking-requests', { body: bookingRequestInput }, (context) =>
    requestBooking(deskOf(context, context.query.company), context.body),
  ),
];
