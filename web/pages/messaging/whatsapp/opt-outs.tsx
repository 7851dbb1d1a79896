/*
 * Lists the phone numbers that WhatsApp campaigns leave out and lets a member add or remove one,
 * all in a small drawer. Adding goes through the form at the top, removing through a confirmed
 * request on the row's button. Both calls and the list go through messagingData, and neither
 * handler edits the rows itself: what is drawn comes from the optOuts resource alone.
 */
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The keys are the values of an opt-out's source, so a new source needs an entry here to get its
 * label. This drawer itself sends only 'manual'.
 */
const sources = vocabulary({
  manual: ['Added here', 'Imeongezwa hapa'],
  keyword: ['Wrote STOP', 'Aliandika STOP'],
});

/**
 * Expects the number exactly as the list holds it, since it goes into the request path and names
 * the entry to delete. The formatted version is for the question alone.
 */
function waRemoveOptOut(phone: string): Promise<boolean> {
  return runRequest({
    confirm: lang(`Let campaigns reach ${formatPhone(phone)} again?`, `Kampeni zimfikie ${formatPhone(phone)} tena?`),
    request: () => messagingData.call('DELETE /whatsapp/opt-outs/:phone', { params: { phone } }),
    success: lang('Opt-out removed', 'Ameondolewa kwenye orodha'),
    failure: failedWith(),
  });
}

function OptOuts() {
  const optOuts = messagingData.useList('GET /whatsapp/opt-outs', 'optOuts?');
  // One field is the whole form. It stays open after a save, so several numbers can be entered one
  // after the other.
  const form = useForm<{ phone: string }, unknown>({
    initial: { phone: '' },
    // Trimming takes off outer spaces only: ' 0700 000 000 ' is sent as '0700 000 000', with its
    // inner spaces. The source is fixed here, so such an entry reads "Added here" in the list.
    submit: ({ phone }) =>
      messagingData.call('POST /whatsapp/opt-outs', { body: { phone: phone.trim(), source: 'manual' } }),
    failure: lang('Could not add', 'Imeshindwa kuongeza'),
    staysOpen: true,
    onSaved() {
      // The next number may have been typed by now.
      if (!form.dirty.value) form.reset({ phone: '' });
      toast(lang('Opted out', 'Amejiondoa'));
    },
  });
  return (
    <Drawer
      size="small"
      title={lang('Opt-outs', 'Waliojiondoa')}
      description={lang(
        'No WhatsApp campaign goes to these numbers.',
        'Hakuna kampeni ya WhatsApp inayotumwa kwa namba hizi.',
      )}
    >
      <Stack>
        <Form
          form={form}
          columns={1}
          footer={
            <Row justify="end">
              <SubmitButton of={form}>{WORDS.add()}</SubmitButton>
            </Row>
          }
        >
          <TextField
            type="tel"
            required={lang('Enter a phone number', 'Weka namba ya simu')}
            field={form.fields.phone}
            label={lang('Phone number', 'Namba ya simu')}
          />
        </Form>
        <Loaded resource={optOuts}>
          {(all) => (
            <ShortList most={Infinity} empty={lang('Nobody has opted out.', 'Hakuna aliyejiondoa.')}>
              {all.map(({ phone, source, optedOutAt }) => (
                <Item
                  key={phone}
                  title={formatPhone(phone)}
                  detail={dotted(sources.label(source), formatCalendarDate(optedOutAt))}
                  trailing={
                    <Button size="small" onClick={() => waRemoveOptOut(phone)}>
                      {WORDS.remove()}
                    </Button>
                  }
                />
              ))}
            </ShortList>
          )}
        </Loaded>
      </Stack>
    </Drawer>
  );
}

/**
 * The drawer is created inside the callback, so its form and its list request start when the
 * dialog renders, not when this function's module loads.
 */
export function openOptOuts(): Promise<void> {
  return openDialog(() => <OptOuts />);
}
