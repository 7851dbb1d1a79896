/*
 * Lets the member add, remove and inspect tags. The manager draws its list from the shared tags
 * signal, and adding or removing replaces that array, which redraws the list. A click on a tag
 * opens a second dialog with the messages that name it, and the quick switcher and the chips in
 * message text open that same dialog by tag id.
 */
import { useSignal } from '@preact/signals';
import { Trash2 } from 'lucide-preact';
import { chatSlug } from '#contract/chat/chat-ids.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { usePageGuard } from '#ui/overlay/page-guard.ts';
import { type ChatMessage, messages, type Tag, tags } from '../chat-state.ts';
import { conversationById, conversationName } from '../conversations/conversations.ts';
import { MessageText } from '../messages/message-text.tsx';
import { memberById } from '../people/people.ts';
import { addTag, namesTag, tagUses } from './tags.ts';

/**
 * Serves three times: as the first swatch, as the colour at the start, and as the fallback when
 * the colour field is empty.
 */
const DEFAULT_COLOUR = '#408dfb';
const PALETTE = [DEFAULT_COLOUR, '#22b378', '#dc9d28', '#f7525a', '#8b5cf6', '#14b0c4', '#e666b0'];

function TagUse({ message: { channel, userId, ts, text } }: { message: ChatMessage }) {
  // When the conversation cannot be found, its raw channel id is shown instead of a name.
  const conversation = conversationById(channel);
  return (
    <div>
      <Text size="small" tone="neutral">
        {dotted(
          conversation ? conversationName(conversation) : channel,
          memberById(userId).name,
          formatDateTime(new Date(ts)),
        )}
      </Text>
      <MessageText text={text} />
    </div>
  );
}

export async function openTagUsage(tagId: string): Promise<void> {
  const tag = tags.value.find(({ id }) => id === tagId);
  // The id may belong to a tag that has since been removed, and then no dialog opens.
  if (!tag) return;
  // Filtered once, before the dialog opens, so a message that arrives while it is open is not
  // added to the list.
  const uses = messages.value.filter(({ text }) => namesTag(text, tag));
  await openDialog(() => (
    <Dialog title={lang(`Tag: #${tag.name}`, `Lebo: #${tag.name}`)}>
      {uses.map((message) => (
        <TagUse key={message.id} message={message} />
      ))}
      {uses.length === 0 && <p class="muted">{lang('Not used yet.', 'Bado haijatumika.')}</p>}
    </Dialog>
  ));
}

/**
 * Removal compares objects, not ids, which works because the tag handed in comes from the current
 * array. Messages keep their text: a removed tag's #name is then drawn as plain text, unless a
 * channel answers to it.
 */
function TagItem({ tag }: { tag: Tag }) {
  return (
    <Item
      leading={<span class="chat-swatch" style={{ background: tag.color }} />}
      title={`#${tag.name}`}
      detail={tagUses(tag)}
      onClick={() => openTagUsage(tag.id)}
      trailing={
        <IconButton
          size="small"
          icon={Trash2}
          label={lang('Remove tag', 'Ondoa lebo')}
          onClick={() => (tags.value = tags.value.filter((other) => other !== tag))}
        />
      }
    />
  );
}

function TagsManager() {
  const typed = useSignal('');
  const colour = useSignal(DEFAULT_COLOUR);
  // Typed text counts as unsaved work; a changed colour alone does not. Emptying the field after a
  // successful add therefore lifts the guard, and peek reads the text without subscribing to it.
  usePageGuard(() => typed.peek() !== '');

  function add() {
    // The slug is made first, so the checks for an empty and a repeated name judge the form that
    // is stored. Names must stay unique because addTag builds the id from them: two tags named ops
    // would share the id t-ops, and openTagUsage would find just the first.
    const name = chatSlug(typed.value);
    if (!name) return toast(lang('Enter a tag name', 'Andika jina la lebo'), 'warning');
    if (tags.value.some((tag) => tag.name === name))
      return toast(lang('Tag already exists', 'Lebo tayari ipo'), 'warning');
    addTag(name, colour.value || DEFAULT_COLOUR);
    typed.value = '';
    toast(lang(`Tag "${name}" added`, `Lebo "${name}" imeongezwa`));
  }

  return (
    <Dialog
      size="small"
      title={lang('Tags', 'Lebo')}
      description={lang(
        "Write # and a tag's name in a message. Your tags are kept on this device.",
        'Andika # na jina la lebo kwenye ujumbe. Lebo zako huhifadhiwa kwenye kifaa hiki.',
      )}
      onSubmit={add}
      footer={
        <Button type="submit" variant="primary">
          {lang('Add tag', 'Ongeza lebo')}
        </Button>
      }
    >
      {tags.value.length > 0 && (
        <ItemList>
          {tags.value.map((tag) => (
            <TagItem key={tag.id} tag={tag} />
          ))}
        </ItemList>
      )}
      <TextField id="vxTagNewName" label={lang('New tag', 'Lebo mpya')} prefix="#" maxLength={40} field={typed} />
      <ColourField id="vxTagPalette" label={lang('Colour', 'Rangi')} swatches={PALETTE} field={colour} />
    </Dialog>
  );
}

export function openTagsManager() {
  return openDialog(() => <TagsManager />);
}
