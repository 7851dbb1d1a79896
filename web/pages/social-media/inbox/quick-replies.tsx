/*
 * Offers ready-made replies as buttons and a dialog in which to edit them. The list is kept in
 * browser storage under a tenant key, with built-in texts standing in until one has been saved.
 * Choosing a reply only hands its text to the caller; nothing is sent from here.
 */
import { Pencil } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';

interface QuickReply {
  label: string;
  text: string;
}

const stored = tenantJson<QuickReply[]>('vexla_sm_quick_replies_');

/**
 * The built-in replies serve only while nothing is stored. A saved empty list is still a list, so
 * a member who removes every row does not get them back.
 */
const quickReplies = () =>
  stored.read() ?? [
    {
      label: lang('Thanks', 'Asante'),
      text: lang(
        'Thank you for reaching out! We appreciate your message.',
        'Asante kwa kuwasiliana nasi! Tunathamini ujumbe wako.',
      ),
    },
    {
      label: lang('Info', 'Maelezo'),
      text: lang(
        'Thank you for your interest! Please visit our website for more details.',
        'Asante kwa kuvutiwa! Tembelea tovuti yetu kwa maelezo zaidi.',
      ),
    },
    { label: lang('Hello', 'Habari'), text: lang('Hello! How can we help you today?', 'Habari! Tukusaidie nini leo?') },
  ];

const editTitle = () => lang('Edit quick replies', 'Hariri majibu ya haraka');

function editQuickReplies() {
  const [labelHeader, textHeader] = [lang('Label', 'Lebo'), lang('Text', 'Maandishi')];
  return openFormDialog({
    id: 'smQuickReplyEditor',
    title: editTitle(),
    size: 'large',
    initial: { rows: quickReplies() },
    // Rows without text are dropped and an empty label becomes "Reply". For example, a blank label
    // with the text " Hi " is kept as Reply and Hi, while a row labelled Hello with no text
    // disappears.
    submit({ rows }) {
      const kept = rows
        .map(({ label, text }) => ({ label: label.trim() || lang('Reply', 'Jibu'), text: text.trim() }))
        .filter(({ text }) => text);
      // Storing can fail, for instance when the browser's storage is full. The returned string is
      // then the error, and the success message is not shown.
      return stored.write(kept)
        ? succeed(kept)
        : lang('This device could not store them.', 'Kifaa hiki kimeshindwa kuyahifadhi.');
    },
    success: lang('Quick replies saved', 'Majibu ya haraka yamehifadhiwa'),
    body: ({ fields }) => (
      <RowsField
        field={fields.rows}
        newRow={() => ({ label: '', text: '' })}
        columns={[
          { header: textHeader, cell: (row) => <TextField aria-label={textHeader} field={row.text} /> },
          {
            header: labelHeader,
            width: '10rem',
            // The label may stay blank here, since submit fills it in.
            cell: (row) => <TextField aria-label={labelHeader} field={row.label} />,
          },
        ]}
      />
    ),
  });
}

/**
 * The button shows the short label and gives the full text as its tooltip, so that the member can
 * read it before inserting it.
 */
export function QuickReplies({ onChoose }: { onChoose: (text: string) => void }) {
  return (
    <>
      {quickReplies().map(({ label, text }) => (
        <Button size="small" title={text} onClick={() => onChoose(text)}>
          {label}
        </Button>
      ))}
      <IconButton size="small" icon={Pencil} label={editTitle()} onClick={() => void editQuickReplies()} />
    </>
  );
}
