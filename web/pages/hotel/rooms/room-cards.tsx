/*
 * Draws a button for each room, coloured by status, with its number, its type and any guest.
 * Without an `onChoose` handler the cards still show everything but are disabled.
 */
import { User } from 'lucide-preact';
import type { Room } from '#contract/hotel/rooms.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { roomStatuses } from '../terms.ts';
import '#ui/display/card.css';
import './rooms.css';

export function RoomCards({ rooms, onChoose }: { rooms: Room[]; onChoose: ((room: Room) => unknown) | undefined }) {
  return (
    <div class="room-cards">
      {rooms.map((room) => {
        // Status and occupancy are separate facts. The status gives the label and colour, while
        // `occupiedCode` decides whether the badge adds "occupied" and whether the guest line
        // appears. That line falls back to the code when the guest's name is empty or missing.
        const { label, tone } = roomStatuses.look(room.status);
        return (
          <button
            key={room.roomId}
            type="button"
            class="card room-card"
            data-tone={tone}
            disabled={!onChoose}
            onClick={() => onChoose?.(room)}
          >
            <strong>{room.roomNumber}</strong>
            <Text tone="neutral" size="small">
              {room.roomTypeName}
            </Text>
            <Badge tone={tone}>{dotted(label, room.occupiedCode && lang('occupied', 'kina mgeni'))}</Badge>
            {room.occupiedCode && (
              <span class="room-card-guest">
                <User size={14} />
                {room.occupiedGuest || room.occupiedCode}
              </span>
            )}
          </button>
        );
      })}
    </div>
  );
}
