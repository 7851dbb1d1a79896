/*
 * Shows who a conversation is with, and lets the member label it, flag it and turn it into a lead.
 * The panel keeps no state of its own: it reads everything from the conversation it is given, and
 * the switches and labels write straight to that conversation's notes in the inbox store. Only the
 * lead button goes to the server, through the shared inbox action, which sets the note once the
 * lead is created.
 */
import { Tag, UserPlus } from 'lucide-preact';
import { formatPhone } from '#contract/phone-number.ts';
import { connectionName, providerLabel } from '#contract/social-media/connection.ts';
import { chatPhone } from '#contract/social-media/inbox.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { connections } from '../social-data.ts';
import type { Conversation } from './conversations.ts';
import { itemTypes, markAsLead } from './inbox-actions.tsx';
import { note } from './inbox-store.ts';

/**
 * The keys are what is stored in a conversation's notes, so renaming one would orphan the labels
 * already applied. Each entry holds the English word, the Swahili word and, except for resolved, a
 * badge tone.
 */
const labelNames = vocabulary({
  order: ['Order', 'Oda', 'success'],
  question: ['Question', 'Swali', 'info'],
  complaint: ['Complaint', 'Lalamiko', 'danger'],
  vip: ['VIP', 'VIP', 'highlight'],
  resolved: ['Resolved', 'Limetatuliwa'],
});

function Labels({ conversation }: { conversation: Conversation }) {
  const { labels = [] } = conversation.notes;
  // The given list replaces the stored one, because notes are merged field by field and not inside
  // an array. Callers must therefore pass the complete list, not only the change.
  function keep(next: string[], message: string) {
    note(conversation, { labels: next });
    toast(message);
  }
  // A label already applied is disabled, which keeps the list free of duplicates. A new one goes
  // to the front: with vip applied, choosing order stores order, vip.
  const offered = labelNames.options().map(({ value, label }) => ({
    label,
    disabled: labels.includes(value),
    run: () => keep([value, ...labels], lang(`Label "${label}" applied`, `Lebo "${label}" imewekwa`)),
  }));
  return (
    <Row id="sm-inbox-detail-labels" gap="tight">
      {labels.map((value) => (
        <Badge
          tone={labelNames.look(value).tone}
          onRemove={() =>
            keep(
              labels.filter((kept) => kept !== value),
              lang('Label removed', 'Lebo imeondolewa'),
            )
          }
        >
          {labelNames.label(value)}
        </Badge>
      ))}
      <Menu size="small" icon={Tag} label={lang('Add label', 'Weka lebo')} actions={offered} />
    </Row>
  );
}

export function DetailPanel({ conversation }: { conversation: Conversation }) {
  const { id, first, heardAt, notes } = conversation;
  // This stays undefined while the connections are not loaded, or when the account is no longer
  // among them. The account row is then left out of the facts.
  const account = connections().data?.find(({ connectionId }) => connectionId === first.connectionId);
  const phone = chatPhone(id);
  return (
    <Stack id="sm-inbox-detail">
      <Stack align="center" gap="tight">
        <Avatar size="large" name={first.fromName} />
        <strong>{first.fromName}</strong>
      </Stack>
      <Facts
        layout="rows"
        facts={[
          { label: lang('Network', 'Mtandao'), value: providerLabel(first.provider) },
          { label: WORDS.type(), value: itemTypes.label(first.type) },
          phone && { label: WORDS.phone(), value: formatPhone(phone) },
          account && { label: WORDS.account(), value: connectionName(account) },
          { label: lang('Last wrote', 'Aliandika'), value: formatDateTime(heardAt) },
        ]}
      />
      <SwitchField
        label={lang('Priority', 'Kipaumbele')}
        value={!!notes.isPriority}
        onChange={(isPriority) => note(conversation, { isPriority })}
      />
      <SwitchField
        label={lang('Follow up', 'Fuatilia')}
        value={!!notes.isFollowUp}
        onChange={(isFollowUp) => note(conversation, { isFollowUp })}
      />
      <Labels conversation={conversation} />
      <Button icon={UserPlus} variant={notes.isLead ? 'primary' : 'secondary'} onClick={() => markAsLead(conversation)}>
        {notes.isLead ? lang('Lead', 'Mteja mtarajiwa') : lang('Mark as lead', 'Weka kama mteja mtarajiwa')}
      </Button>
    </Stack>
  );
}
