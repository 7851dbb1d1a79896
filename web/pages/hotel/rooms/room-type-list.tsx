/*
 * Shows a hotel's room types twice from one shared resource: as picture cards, then as a table
 * with the same records. The card's name button, the table's row action and the screen's main
 * action lead to one form opener, which is given the chosen type or nothing. The write permission
 * decides whether those ways in are offered, while viewing needs no check here.
 */
import type { RoomType } from '#contract/hotel/rooms.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { ItemPicture } from '#features/menu-catalogue/item-picture.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../frame/access.ts';
import { tabLabel } from '../frame/sections.ts';
import { roomTypes } from '../hotel-data.ts';
import '#ui/display/card.css';

/**
 * The form module is imported on demand, so the list does not load it up front. Without a type the
 * form opens for a new one. When forDialog yields nothing, the optional call skips the opening,
 * and void drops the result so that callers get no value to act on.
 */
const edit = async (type?: RoomType) => void (await forDialog(import('./price-forms.tsx')))?.openRoomTypeForm(type);

/**
 * The name is a button that stays visible but disabled without the write permission. Capacity is
 * compared with zero because a bare 0 before && would be printed on the card; with capacity 0 the
 * badge is simply left out.
 */
function RoomTypeCard({ type }: { type: RoomType }) {
  return (
    <article class="card menu-card" aria-label={type.name}>
      <ItemPicture item={{ ...type, itemType: 'room' }} />
      <div class="menu-card-text">
        <Row gap="tight">
          <Badge tone="info">{type.code}</Badge>
          {type.capacity > 0 && <Badge>{lang(`${type.capacity} pax`, `Watu ${type.capacity}`)}</Badge>}
        </Row>
        <button type="button" class="menu-card-name" disabled={!may('room-types.write')} onClick={() => edit(type)}>
          {type.name}
        </button>
        <Text tone="neutral" size="small">
          {type.description}
        </Text>
        <Text strong figure>{`${formatMoney(type.baseRate)}${lang('/night', '/usiku')}`}</Text>
        <Text tone="neutral" size="small">
          {type.amenities?.join(' · ')}
        </Text>
      </div>
    </article>
  );
}

export function View() {
  useFresh(roomTypes);
  // False removes the main action and the row action, since both are built as mayEdit && {...}.
  // The cards ask for the same permission themselves.
  const mayEdit = may('room-types.write');
  // Cards appear once data is there; before that the optional map renders none. The table below
  // carries the message for an empty list.
  return (
    <Screen
      id="tab-room-types"
      title={tabLabel('room-types')}
      mainAction={mayEdit && { label: lang('New room type', 'Aina mpya ya chumba'), run: () => edit() }}
    >
      <div class="menu-cards">
        {roomTypes.data?.map((type) => (
          <RoomTypeCard key={type.roomTypeId} type={type} />
        ))}
      </div>
      <RecordList<RoomType>
        source={roomTypes}
        rowKey={(type) => type.roomTypeId}
        search={false}
        empty={lang('No room types yet', 'Bado hakuna aina za vyumba')}
        columns={[
          textColumn(lang('Code', 'Msimbo'), (type) => type.code),
          textColumn(WORDS.name(), (type) => type.name, { strong: true, phone: 'title' }),
          numberColumn(lang('Capacity', 'Idadi ya wageni'), (type) => type.capacity),
          amountColumn(lang('Base rate', 'Bei ya msingi'), (type) => type.baseRate),
          textColumn(lang('Amenities', 'Huduma'), (type) => type.amenities?.join(', '), { phone: 'hidden' }),
        ]}
        rowActions={(type) => [mayEdit && { label: WORDS.edit(), run: () => edit(type) }]}
      />
    </Screen>
  );
}
