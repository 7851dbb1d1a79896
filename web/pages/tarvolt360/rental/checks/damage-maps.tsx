/*
 * Shows damage maps as a register list and the walkaround as a card of numbered zones. The list
 * and the card take the zone count from one vocabulary and the photo minimum from one setting, so
 * the figures a person reads in the guide are the ones the rows are measured against. The callers
 * supply the heading and the empty text.
 */
import type { RentalDamageMap } from '#contract/fleet/rental/rental-records.ts';
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { settingValue } from '../../register/records.ts';
import { RegisterList, vehicleColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { bookingColumn } from '../booking-column.ts';
import { damagedZones, photoCheck } from '../rental-figures.ts';
import { WALKAROUND_ZONES } from './walkaround-zones.ts';

/**
 * Follows the vocabulary, now eight zones, so adding a zone there changes both the column and the
 * guide.
 */
const ZONE_COUNT = WALKAROUND_ZONES.values.length;

/**
 * Read at each call, so a changed setting shows on the next draw. The last `|| 1` turns a stored
 * zero into one.
 */
const leastPhotos = () => settingValue('rental', 'damageAssessmentMinPhotos', 1) || 1;

/**
 * Meeting the need exactly counts as success. With 2 photos and 3 needed the badge warns and reads
 * "2 (need 3)"; with 3 it reads "3".
 */
function photoLook(map: RentalDamageMap): BadgeLook {
  const { photos, needed } = photoCheck(map, leastPhotos());
  return photos >= needed
    ? { label: String(photos), tone: 'success' }
    : { label: `${photos} (${lang('need', 'zinahitajika')} ${needed})`, tone: 'warning' };
}

/**
 * Swapping the arguments of `inOrder` reverses its order on the completion time, and `toSorted`
 * leaves the register's own array as it was.
 */
export function DamageMaps({ heading, empty }: { heading: string; empty: string }) {
  return (
    <RegisterList<'rental_damage_map'>
      type="rental_damage_map"
      needs={['rental_booking', 'vehicle']}
      heading={heading}
      rows={(maps) => maps.toSorted((one, other) => inOrder(other.completedAt, one.completedAt))}
      buttons={[newAction('damageMap', lang('Damage map', 'Ramani ya uharibifu'))]}
      empty={empty}
      columns={[
        bookingColumn(),
        vehicleColumn(),
        textColumn(lang('Check', 'Ukaguzi'), (map) => label(map.checkType)),
        textColumn(
          lang('Zones logged', 'Sehemu zilizokaguliwa'),
          ({ zones = [] }) => `${zones.length} / ${ZONE_COUNT}`,
          { phone: 'hidden' },
        ),
        textColumn(
          lang('Damaged zones', 'Zilizoharibika'),
          (map) => `${damagedZones(map)} / ${map.zones?.length ?? 0}`,
        ),
        badgeColumn(lang('Photos', 'Picha'), photoLook),
        dateColumn(TRADE.completed(), (map) => map.completedAt, { withTime: true, phone: 'double' }),
      ]}
    />
  );
}

/**
 * `place` counts from zero, hence the added one: the first badge is number 1.
 */
export function WalkaroundGuide() {
  return (
    <Card
      title={lang('Guided damage walkaround', 'Mwongozo wa kukagua gari')}
      description={lang(
        `Standard ${ZONE_COUNT}-point walkaround — record condition + at least ${leastPhotos()} photo(s) per damaged zone at handover AND return. Tune min photos in Settings → Damage.`,
        `Ukaguzi wa sehemu ${ZONE_COUNT} — andika hali na piga angalau picha ${leastPhotos()} kwa kila sehemu iliyoharibika, wakati wa kukabidhi NA kurudisha. Badili kwenye Mipangilio → Uharibifu.`,
      )}
    >
      <Row>
        {WALKAROUND_ZONES.options().map((zone, place) => (
          <Badge key={zone.value}>{`${place + 1}. ${zone.label}`}</Badge>
        ))}
      </Row>
    </Card>
  );
}
