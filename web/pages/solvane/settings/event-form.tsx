/*
 * Creates an event and edits the details of the present one with the same set of fields. An event
 * is turned into form values by `valuesOf` and back into a request body by `detailsOf`; new events
 * start from the values of an empty event. The kind of event takes two form fields, one for a
 * listed kind and one for its name, which become a single `eventType` on the way out. The details
 * card also follows changes to the stored event while nobody is editing it.
 */
import { useEffect } from 'preact/hooks';
import type { EventDetails } from '#contract/solvane/event.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { Form } from '#ui/form/form.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { eventData, readStoredEvent, selectEvent, signed } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS, eventTypes } from '../words.ts';
import { followStored } from './follow-stored.ts';

/** Production sends `null` for what an event does not have. */
function valuesOf(event: Partial<EventDetails>) {
  // A kind outside the list leaves `listedKind` empty and lives on in `kindName` alone, so opening
  // and saving such an event does not lose it.
  const eventType = event.eventType ?? '';
  const listedKind = eventTypes.values.includes(eventType) ? eventType : '';
  // Blanks become empty strings because the fields hold text. The date is cut to its first ten
  // characters, the calendar day of an ISO timestamp, which leaves out the time.
  return {
    title: event.title ?? '',
    coupleNames: event.coupleNames ?? '',
    eventDate: event.eventDate?.slice(0, 10) ?? '',
    venue: event.venue ?? '',
    listedKind,
    kindName: eventType && eventTypes.label(eventType),
  };
}

type Values = ReturnType<typeof valuesOf>;

/**
 * The listed kind wins, since `kindName` then holds its label in the reader's language, which must
 * not be stored in place of the key. Only a kind typed freely is saved by its name, trimmed.
 */
const detailsOf = ({ listedKind, kindName, ...details }: Values): EventDetails => ({
  ...details,
  eventType: listedKind || kindName.trim(),
});

function EventFields({ fields }: { fields: Fields<Values> }) {
  return (
    <>
      <TextField
        field={fields.title}
        label={lang('Event name', 'Jina la tukio')}
        placeholder="Harusi ya Juma na Asha"
        required
        wide
      />
      <PickerField
        field={fields.listedKind}
        nameField={fields.kindName}
        allowFreeText
        label={WORDS.type()}
        placeholder={lang('Choose or type a kind…', 'Chagua au andika aina…')}
        options={eventTypes.options()}
      />
      <TextField field={fields.coupleNames} label={lang('Couple or hosts', 'Maharusi au wenyeji')} />
      <DateField field={fields.eventDate} label={WORDS.date()} />
      <TextField field={fields.venue} label={EVENT_WORDS.venue()} />
    </>
  );
}

export function showNewEvent() {
  return openFormDialog({
    title: EVENT_WORDS.newEvent(),
    initial: valuesOf({}),
    submit: (values) => eventData.call('POST /solvane/events', { body: signed(detailsOf(values)) }),
    // Moves on to the event just created, using the id from the server's reply.
    onSaved: ({ event }) => selectEvent(event.id),
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => <EventFields fields={fields} />,
  });
}

export function EventDetailsCard({ workspace: { event, params } }: InEvent) {
  // Reads the event anew and unwraps it from the reply, so that the form compares like with like:
  // `valuesOf` takes the event itself, not the reply around it.
  const readEvent = async () => mapResult(await readStoredEvent(params), (stored) => stored.event);
  // The two kind fields describe one value and are therefore handled together. Taking the key from
  // one organiser and the name from another would give a pair that doesn't match, and `detailsOf`
  // would save the key.
  const form = useForm({
    initial: valuesOf(event),
    record: editedSettings(readEvent, event, valuesOf, { together: ['listedKind', 'kindName'] }),
    submit: (values) => eventData.call('PUT /solvane/events/:eventId', { params, body: signed(detailsOf(values)) }),
    onSaved: () => toast(EVENT_WORDS.saved()),
  });
  // A new event object refills the form, unless it holds unsaved edits or is being saved.
  useEffect(() => followStored(form, valuesOf(event)), [event]);
  return (
    <Card title={lang('This event', 'Tukio hili')}>
      <Form form={form}>
        <EventFields fields={form.fields} />
      </Form>
    </Card>
  );
}
