/*
 * Lists the message templates that the company's WhatsApp number needs and, on request, shows how
 * far each one has got with approval. The list comes from the constant WA_REQUIRED_TEMPLATES, so
 * it is drawn without a request. Statuses appear once the button runs `check`, which goes through
 * `readStatuses` to the company's connection and then to the server. The reply lands in one
 * signal, and both the badges and the sandbox notice are drawn from it.
 */
import { useSignal } from '@preact/signals';
import { WA_REQUIRED_TEMPLATES } from '#contract/social-media/whatsapp.ts';
import { lang } from '#core/language.ts';
import { fail, failureText, type Result } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { listedOrRefused, type ListedTemplates } from './listed-templates.ts';
import { whatsAppConnection } from './whatsapp-connection.ts';

/**
 * An undefined status means the reply did not hold the template, which reads as "Not created". A
 * status outside the table is shown as its own raw text without a tone, so 'PAUSED' would give a
 * plain badge saying PAUSED rather than an error.
 */
function statusLook(status: string | undefined): BadgeLook {
  const known: Record<string, BadgeLook> = {
    APPROVED: { label: lang('✅ Approved', '✅ Kimeidhinishwa'), tone: 'success' },
    PENDING: { label: lang('⏳ Pending', '⏳ Kinasubiri'), tone: 'warning' },
    REJECTED: { label: lang('❌ Rejected', '❌ Kimekataliwa'), tone: 'danger' },
  };
  return status === undefined ? { label: lang('Not created', 'Hakijaundwa') } : (known[status] ?? { label: status });
}

/**
 * Each step can end the chain: a failed connection read is handed on unchanged, and a missing
 * number id is refused here, before the templates request is sent without one.
 */
async function readStatuses(): Promise<Result<ListedTemplates>> {
  const connection = await whatsAppConnection.load();
  if (!connection.ok) return connection;
  const phoneNumberId = connection.data?.externalAccountId;
  if (!phoneNumberId) return fail(lang('Connect WhatsApp first.', 'Unganisha WhatsApp kwanza.'));
  return listedOrRefused(serverData.call('GET /social-media/whatsapp/templates', { query: { phoneNumberId } }));
}

function TemplatesDialog() {
  const checked = useSignal<ListedTemplates>();

  // A failed check only raises a toast. The signal keeps its former value, so badges from an
  // earlier successful check stay on screen.
  async function check() {
    const result = await readStatuses();
    if (result.ok) checked.value = result.data;
    else toast(failureText(result), 'error');
  }

  // Before the first successful check there is no badge at all, because "Not created" would claim
  // something nobody has asked yet.
  function badgeOf(name: string) {
    if (!checked.value) return undefined;
    const { label, tone } = statusLook(checked.value.templates.find((template) => template.name === name)?.status);
    return <Badge tone={tone}>{label}</Badge>;
  }

  const footer = (
    <>
      <CancelButton>{WORDS.close()}</CancelButton>
      <Button id="wa-tpl-status-btn" variant="primary" busyLabel={lang('Checking...', 'Inakagua...')} onClick={check}>
        {lang('Check Status', 'Kagua Hali')}
      </Button>
    </>
  );
  return (
    <Dialog
      title={lang('WhatsApp message templates', 'Violezo vya jumbe za WhatsApp')}
      description={lang(
        'Meta must approve each template, under this name, before it can be sent.',
        'Meta lazima iidhinishe kila kiolezo, kwa jina hili, kabla hakijatumwa.',
      )}
      footer={footer}
    >
      {checked.value?.sandboxUrl && (
        <Notice>
          {lang(
            'Sandbox: messages go to the local outbox, and Meta was not asked.',
            'Majaribio: jumbe zinabaki kwenye seva hii, na Meta haikuulizwa.',
          )}
        </Notice>
      )}
      <ItemList>
        {Object.entries(WA_REQUIRED_TEMPLATES).map(([name, [label, description]]) => (
          <Item
            key={name}
            title={lang(...label)}
            detail={`${name} · ${lang(...description)}`}
            trailing={badgeOf(name)}
          />
        ))}
      </ItemList>
    </Dialog>
  );
}

export const openWhatsAppTemplateModal = () => openDialog(() => <TemplatesDialog />);
