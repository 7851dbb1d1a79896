/*
 * Opens the form that makes a channel or, when given one, edits it. The typed name is turned into
 * a slug both for the check and for saving, so the name that was checked is the name that is sent.
 * `save` then either changes the details or creates the channel and selects it. `readChannels`
 * supplies the form's record with the channels as they are after catching up with the server.
 */
import { Hash, Lock } from 'lucide-preact';
import { chatSlug } from '#contract/chat/chat-ids.ts';
import type { ConversationDetails } from '#contract/chat/chat-records.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { catchUp, syncFailure } from '../backend/sync.ts';
import { type ChatConversation, hasBackend, selfUserId } from '../chat-state.ts';
import { changeDetails, createConversation } from './conversation-changes.ts';
import { channels, selectChannel } from './conversations.ts';

/**
 * This text and the next serve both the check made here and the server's refusal codes, so a clash
 * reads the same whichever side finds it.
 */
const alreadyExists = () => lang('A channel with that name already exists.', 'Chaneli yenye jina hilo tayari ipo.');
const nameTaken = () => lang('Another channel already has that name.', 'Chaneli nyingine tayari ina jina hilo.');

/**
 * Gives the text of the problem, or false when the name can be used. It expects a slug, not the
 * raw input. For a new channel the id counts too: one made as `sales` and renamed `shop` still
 * holds `c-sales`, so a new `sales` is refused.
 */
function nameProblem(name: string, edited: ChatConversation | undefined): string | false {
  if (!name) return lang('Channel name is required.', 'Jina la chaneli linahitajika.');
  // The channel itself is left out, or saving only a new topic would fail on its own name.
  if (edited) return channels.value.some((other) => other.id !== edited.id && other.name === name) && nameTaken();
  // A renamed channel keeps the id of its first name.
  return channels.value.some((other) => other.name === name || other.id === `c-${name}`) && alreadyExists();
}

async function save(typed: ConversationDetails, edited: ChatConversation | undefined) {
  const details = { name: chatSlug(typed.name), topic: typed.topic.trim(), privacy: typed.privacy };
  // An edit ends here: the id and the members are not passed on, and the selected channel stays.
  if (edited) return changeDetails(edited, details);
  // The id comes from the slug, so `sales` becomes `c-sales`, the form that `nameProblem` looks
  // for. The maker is the one member at the start.
  const result = await createConversation({
    ...details,
    id: `c-${details.name}`,
    kind: 'channel',
    members: [selfUserId()],
  });
  // Selects by the id in the server's result, and only on success. A failure is returned for the
  // form to show.
  if (result.ok) selectChannel(result.data.id);
  return result;
}

/**
 * Goes by the privacy chosen in the form; the saved record is not needed.
 */
function createdText(_saved: unknown, { privacy }: ConversationDetails): string {
  return privacy === 'private'
    ? lang('Channel created (private)', 'Chaneli imeundwa (ya faragha)')
    : lang('Channel created', 'Chaneli imeundwa');
}

/**
 * Used for the first values and for the record, so both have the same shape. A new channel starts
 * public with empty texts, and an existing one that lacks a topic or privacy is shown with the
 * same defaults.
 */
const detailsOf = (channel?: ChatConversation): ConversationDetails => ({
  name: channel?.name ?? '',
  topic: channel?.topic ?? '',
  privacy: channel?.privacy ?? 'public',
});

async function readChannels(): Promise<Result<ChatConversation[]>> {
  // Awaited before the next line, which reads both the sync failure and the channels. A failure
  // wins over the channels held here, so old data is not passed off as current. Without a server
  // there is nothing to catch up with.
  if (hasBackend.value) await catchUp();
  return syncFailure.value ?? succeed(channels.value);
}

export function openChannelEditor(channel?: ChatConversation) {
  return openFormDialog({
    title: channel ? lang('Edit channel', 'Hariri chaneli') : lang('New channel', 'Chaneli mpya'),
    submitLabel: channel ? WORDS.save() : lang('Create channel', 'Unda chaneli'),
    columns: 1,
    initial: detailsOf(channel),
    record: editedRecord(readChannels, 'id', channel, detailsOf),
    // Only the name has a rule here; the topic is limited by its field. The slug is checked, so a
    // name from which no slug can be made counts as missing.
    validate: ({ name }) => ({ name: nameProblem(chatSlug(name), channel) }),
    submit: (values) => save(values, channel),
    failure: { codes: { channel_exists: alreadyExists(), channel_name_taken: nameTaken() } },
    success: channel ? lang('Channel updated', 'Chaneli imesasishwa') : createdText,
    body: ({ fields }) => (
      <>
        <TextField id="vxChanName" label={WORDS.name()} prefix="#" maxLength={60} field={fields.name} required />
        <TextField id="vxChanTopic" label={lang('Topic', 'Mada')} maxLength={200} field={fields.topic} />
        <RadioField
          id="vxChanPriv"
          label={lang('Privacy', 'Faragha')}
          layout="cards"
          field={fields.privacy}
          options={[
            {
              value: 'public',
              icon: Hash,
              label: lang('Open', 'Ya wote'),
              sub: lang('Everyone on the team can read and write.', 'Kila mtu kwenye timu anaweza kusoma na kuandika.'),
            },
            {
              value: 'private',
              icon: Lock,
              label: lang('Private', 'Ya faragha'),
              sub: lang('Only the members you add.', 'Washiriki unaowaongeza pekee.'),
            },
          ]}
        />
      </>
    ),
  });
}
