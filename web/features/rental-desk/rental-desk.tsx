/*
 * Lets a visitor search for free rental vehicles and request one of them, with both requests
 * handed in by whoever shows the desk. RentalDesk holds the state: the search last asked, the
 * bookings made since, and the booking form. Submitting a search sends nothing itself; it replaces
 * `asked`, which is what the availability resource is keyed on. Results draws the answer, leaves
 * out vehicles already booked here for the same dates, and hands the chosen one to the booking
 * form. Once the search form has been changed, the offers give way to a hint to search again.
 */
import { useSignal } from '@preact/signals';
import { Car, Search } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { EAST_AFRICA_OFFSET_MS } from '#contract/calendar-day.ts';
import { HOUR_MS } from '#contract/durations.ts';
import type { Availability, RentalSearch, VehicleOffer } from '#contract/fleet/portal-requests.ts';
import { momentOf } from '#contract/fleet/rental/rental-pricing.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Card, Tile } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { BookingForm, type BookingFormOptions, useBookingForm, type Wanted } from './booking-form.tsx';
import { deskRefusals, rentalTypes, vehicleTypes } from './rental-terms.ts';

/** The desk is the same on the public page and in a customer's portal, which reach it by different requests. */
export interface RentalDeskProps extends Pick<BookingFormOptions, 'hirer' | 'book'> {
  search: (search: RentalSearch) => Promise<Result<Availability>>;
  /** The rental type that a search starts with. */
  rentalType?: string;
}

/**
 * Gives the wall clock of East Africa as YYYY-MM-DDTHH:mm. The offset is added before toISOString,
 * which prints UTC, so the visitor's own time zone plays no part: at 09:30 UTC, 24 hours ahead
 * reads 12:30 on the next day.
 */
const inHours = (hours: number) =>
  new Date(Date.now() + hours * HOUR_MS + EAST_AFRICA_OFFSET_MS).toISOString().slice(0, 16);
/**
 * A cleared date is an empty string, so || replaces it where ?? would let it through. The defaults
 * are counted from the moment of submitting, not from when the desk was opened.
 */
const withDates = (search: RentalSearch) => ({
  ...search,
  pickupAt: search.pickupAt || inHours(24),
  returnAt: search.returnAt || inHours(72),
});
const when = (moment: string) => formatDateTime(new Date(momentOf(moment)));

function SearchForm({ form }: { form: FormState<Required<RentalSearch>> }) {
  // Has the same empty value that RentalDesk starts a type with, so the select shows this option
  // until a type is picked.
  const any = { value: '', label: lang('Any', 'Yoyote') };
  return (
    <Card title={lang('Find a vehicle', 'Tafuta gari')}>
      <Form
        form={form}
        footer={
          <Row justify="end">
            <SubmitButton of={form} icon={Search}>
              {lang('Search', 'Tafuta')}
            </SubmitButton>
          </Row>
        }
      >
        <DateTimeField label={lang('Pickup', 'Kuchukua')} field={form.fields.pickupAt} />
        <DateTimeField label={lang('Return', 'Kurudisha')} field={form.fields.returnAt} />
        <SelectField
          label={lang('Rental type', 'Aina ya ukodishaji')}
          field={form.fields.rentalType}
          options={[any, ...rentalTypes.options()]}
        />
        <SelectField
          label={lang('Vehicle type', 'Aina ya gari')}
          field={form.fields.vehicleType}
          options={[any, ...vehicleTypes.options()]}
        />
      </Form>
    </Card>
  );
}

/**
 * Missing parts are dropped before joining, so an offer without a plate reads as make and model
 * with no stray space.
 */
const titleOf = ({ plateNumber, make, model }: VehicleOffer) => [plateNumber, make, model].filter(Boolean).join(' ');

function OfferText({ offer }: { offer: VehicleOffer }) {
  const { vehicleType, rentalType, ratePlanName } = offer;
  return (
    <>
      {dotted(
        vehicleType && vehicleTypes.label(vehicleType),
        rentalType && rentalTypes.label(rentalType),
        ratePlanName,
      )}
      <br />
      <strong>{formatMoney(offer.estimatedTotalAmount)}</strong> / {formatMoney(offer.depositAmount)}{' '}
      {lang('deposit', 'dhamana')}
    </>
  );
}

interface Booked {
  /**
   * Kept whole, because Results compares its vehicle and both dates to tell which offers are
   * taken.
   */
  wanted: Wanted;
  bookingNumber: string;
}

interface ResultsProps {
  found: Availability;
  asked: RentalSearch;
  /** Since the last search. */
  booked: Booked[];
  /**
   * Owned by RentalDesk, so its state does not depend on which tile is chosen or on the offers
   * being shown.
   */
  form: ReturnType<typeof useBookingForm>;
  /** Something else is typed in the search by now. */
  isOutdated: boolean;
}

function Results({ found, asked, booked, form, isOutdated }: ResultsProps) {
  // Holds an id and not an offer, so the choice can be looked up again in a newly fetched list.
  const chosenId = useSignal('');
  const { pickupAt, returnAt } = found;
  // A booking hides its vehicle for exactly the period it was made for. The dates compare as plain
  // strings, which works because `wanted` is built below from the same `found` dates.
  const isBooked = ({ vehicleId }: VehicleOffer) =>
    booked.some(
      ({ wanted }) => wanted.vehicleId === vehicleId && wanted.pickupAt === pickupAt && wanted.returnAt === returnAt,
    );
  const offers = (found.vehicles ?? []).filter((offer) => !isBooked(offer));
  // Falls back to the first offer when nothing is chosen or the chosen one has gone. With A, B and
  // C on offer, booking B takes it off the list and A becomes the chosen one.
  const chosen = offers.find(({ vehicleId }) => vehicleId === chosenId.value) ?? offers[0];
  const latest = booked.at(-1);
  const confirmation = useRef<HTMLDivElement>(null);
  // On a phone it stands far above the button that was pressed.
  useEffect(() => confirmation.current?.scrollIntoView({ block: 'center' }), [latest]);
  const nothing = (
    <EmptyState compact icon={Car}>
      {lang('No vehicle is free for these dates.', 'Hakuna gari kwa tarehe hizi.')}
    </EmptyState>
  );

  // The types named in the answer go first; what was asked fills in where the answer names none.
  const types = {
    rentalType: found.rentalType || asked.rentalType,
    vehicleType: found.vehicleType || asked.vehicleType,
  };

  return (
    <>
      {latest && (
        <div ref={confirmation} role="status">
          <Notice tone="success">{`${lang('Booking requested:', 'Nafasi imeombwa:')} ${latest.bookingNumber}`}</Notice>
        </div>
      )}
      {isOutdated ? (
        <EmptyState compact icon={Search}>
          {lang('Search to see what is free then.', 'Tafuta ili kuona magari yaliyopo wakati huo.')}
        </EmptyState>
      ) : (
        <Grid columns="main-side" align="start">
          <Card title={lang('Available vehicles', 'Magari yaliyopo')}>
            <Facts
              facts={[
                { label: lang('Days', 'Siku'), value: found.durationDays ?? 0 },
                { label: lang('Vehicles', 'Magari'), value: offers.length },
                { label: lang('Pickup', 'Kuchukua'), value: when(found.pickupAt) },
                { label: lang('Return', 'Kurudisha'), value: when(found.returnAt) },
              ]}
            />
            {offers.map((offer) => (
              <Tile
                key={offer.vehicleId}
                icon={Car}
                title={titleOf(offer)}
                description={<OfferText offer={offer} />}
                selected={offer === chosen}
                onClick={() => (chosenId.value = offer.vehicleId)}
              />
            ))}
            {!chosen && nothing}
          </Card>
          {chosen && (
            <Card title={lang('Request a booking', 'Omba nafasi')} description={titleOf(chosen)}>
              <BookingForm form={form} wanted={{ vehicleId: chosen.vehicleId, pickupAt, returnAt, ...types }} />
            </Card>
          )}
        </Grid>
      )}
    </>
  );
}

export function RentalDesk({ search, book, rentalType = '', hirer }: RentalDeskProps) {
  // Pickup in one day and return in three, so the first search can run before the visitor types
  // anything.
  const initial = { pickupAt: inHours(24), returnAt: inHours(72), rentalType, vehicleType: '' };
  const asked = useSignal<RentalSearch>(initial);
  const booked = useSignal<Booked[]>([]);
  const form = useBookingForm({
    hirer,
    book,
    // A new array is assigned because a signal notifies its readers when its value is replaced,
    // not when an array is pushed to in place.
    onBooked: (wanted, bookingNumber) => (booked.value = [...booked.value, { wanted, bookingNumber }]),
  });
  // withDates builds a new object on each submit, so this key changes even when the same dates are
  // searched twice.
  const results = useResource(() => search(asked.value), [asked.value]);
  const searchForm = useForm({
    initial,
    // Nothing is sent here. The completed values go straight on to onSaved, and the request
    // belongs to the resource above.
    submit: (values) => succeed(withDates(values)),
    onSaved(next) {
      // The new answer is taken as the truth about what is free, so bookings from before it no
      // longer hide offers, and the confirmation goes with them.
      booked.value = [];
      asked.value = next;
    },
  });
  return (
    <Stack>
      <SearchForm form={searchForm} />
      <Loaded
        resource={results}
        loading={<p role="status">{lang('Searching...', 'Inatafuta...')}</p>}
        failed={lang('Availability search failed.', 'Imeshindwa kutafuta magari.')}
        codes={deskRefusals()}
      >
        {(found) => (
          <Results
            found={found}
            asked={asked.value}
            booked={booked.value}
            form={form}
            isOutdated={searchForm.dirty.value}
          />
        )}
      </Loaded>
    </Stack>
  );
}
