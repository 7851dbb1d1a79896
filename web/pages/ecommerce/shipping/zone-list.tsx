/*
 * Shows the delivery zones as cards with their rates, next to a switch for pickup at the store.
 * Zones and pickup are two separate resources, each drawn through `Loaded` once its data is there.
 * Deleting a zone and switching pickup are sent with `runRequest`, while adding goes through the
 * screen's main button and editing through a dialog loaded on demand.
 */
import { MapPin, Truck } from 'lucide-preact';
import { type ListedShippingZone, ratesOf, regionNames, zoneIdOf } from '#contract/ecommerce/shipping-zone.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { buttonFor } from '../actions.ts';
import { storeData } from '../store-data.ts';
import { failedToSave, STORE_WORDS } from '../store-words.ts';

/**
 * Both resources are created once for the module, not per render, so the components here share the
 * same data each time the screen is shown.
 */
const zones = storeData.list('GET /ecommerce/shipping-zones', 'shippingZones?');
const pickup = storeData.resource('GET /ecommerce/pickup');

/**
 * The zone's rates go with it, which is why the question says so and is marked as dangerous.
 */
function deleteZone(zone: ListedShippingZone) {
  return runRequest({
    confirm: {
      message: lang(
        'Delete this shipping zone? All its rates will be removed.',
        'Futa eneo hili la usafirishaji? Bei zake zote zitaondolewa.',
      ),
      danger: true,
    },
    request: () => storeData.call('DELETE /ecommerce/shipping-zones/:zoneId', { params: { zoneId: zoneIdOf(zone) } }),
    success: lang('Zone deleted', 'Eneo limefutwa'),
    failure: lang('Failed to delete zone', 'Imeshindwa kufuta eneo'),
  });
}

/**
 * Sends the wanted state and not a toggle, so repeating the same request asks for the same result.
 * Nothing is stored locally: the switch takes its value from the `pickup` resource.
 */
function offerPickup(isOffered: boolean) {
  return runRequest({
    request: () => storeData.call('PUT /ecommerce/pickup', { body: { isOffered } }),
    success: isOffered
      ? lang('Pickup is offered', 'Kuchukua dukani kumewashwa')
      : lang('Pickup is off', 'Kuchukua dukani kumezimwa'),
    failure: failedToSave(),
  });
}

function ZoneCard({ zone }: { zone: ListedShippingZone }) {
  // The dialog module is imported when edit is chosen; if `forDialog` gives nothing, the optional
  // call does nothing.
  const actions = [
    { label: WORDS.edit(), run: async () => void (await forDialog(import('./zone-dialogs.tsx')))?.editZone(zone) },
    { label: WORDS.delete(), danger: true, run: () => deleteZone(zone) },
  ];
  // A zone without a name gets a general title, and a rate without an ETA reads as standard
  // delivery. `Infinity` lifts the short list's limit so that no rate is held back. Rates are
  // keyed by their position, which suits rows that keep no state of their own and are displayed
  // straight from the zone.
  return (
    <Card
      icon={MapPin}
      title={zone.name || lang('Shipping Zone', 'Eneo la Usafirishaji')}
      description={regionNames(zone)}
      actions={<ActionButtons actions={actions} inline={1} />}
    >
      <ShortList most={Infinity} empty={lang('No rates configured yet.', 'Bado hakuna bei zilizowekwa.')}>
        {ratesOf(zone).map((rate, place) => (
          <Item
            key={place}
            title={rate.methodName}
            detail={rate.estimatedDays || lang('Standard delivery', 'Usafirishaji wa kawaida')}
            trailing={formatMoney(rate.price)}
          />
        ))}
      </ShortList>
    </Card>
  );
}

/**
 * Waits for its own resource, so a slow or failed pickup request does not hold back the zone cards
 * beside it.
 */
function PickupCard() {
  return (
    <Card title={lang('Pickup at Store', 'Kuchukua Dukani')}>
      <Loaded resource={pickup}>
        {({ isOffered }) => (
          <SwitchField
            label={lang('Allow customers to collect orders at your location', 'Ruhusu wateja kuchukua oda mahali pako')}
            value={isOffered}
            onChange={offerPickup}
          />
        )}
      </Loaded>
    </Card>
  );
}

/**
 * An empty list is replaced by a hint on how to add the first zone. Otherwise there is one card
 * per zone, keyed by its id so that a card stays with its zone when others are added or removed,
 * and the pickup card comes last.
 */
export function View() {
  // Asks for the zones to be fresh when the screen is shown, since the module-level resource may
  // still hold data from an earlier visit.
  useFresh(zones);
  return (
    <Screen id="tab-shipping" title={STORE_WORDS.shipping()} mainAction={buttonFor('ecAddShippingZone')}>
      <Loaded resource={zones}>
        {(listed) =>
          listed.length === 0 ? (
            <Card>
              <EmptyState icon={Truck}>
                {lang(
                  'No shipping zones yet. Click "+ Add Shipping Zone" to create your first delivery area.',
                  'Bado hakuna maeneo ya usafirishaji. Bofya "+ Ongeza Eneo" kuunda eneo lako la kwanza.',
                )}
              </EmptyState>
            </Card>
          ) : (
            <Grid>
              {listed.map((zone) => (
                <ZoneCard key={zoneIdOf(zone)} zone={zone} />
              ))}
              <PickupCard />
            </Grid>
          )
        }
      </Loaded>
    </Screen>
  );
}
