/*
 * Draws a member's avatar in a span that carries their presence as a data attribute and a
 * translated tooltip, both taken from one `memberById` lookup.
 */
import { Avatar } from '#ui/display/avatar.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { memberById } from './people.ts';

export const presenceTerms = vocabulary({
  online: ['Online', 'Yupo'],
  away: ['Away', 'Ametoka kidogo'],
  offline: ['Offline', 'Hayupo'],
});

export function MemberAvatar({ id, size }: { id: string; size?: 'small' }) {
  const { name, presence } = memberById(id);
  return (
    <span class="chat-avatar" data-presence={presence} title={presenceTerms.label(presence)}>
      <Avatar name={name} size={size} />
    </span>
  );
}
