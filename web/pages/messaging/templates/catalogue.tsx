/*
 * Shows the notification templates as cards grouped by category, with a search box and a category
 * filter. View loads the list and hands it to Catalogue, which filters and groups it again on each
 * render from two local signals. Each card offers editing, copying and a test message; the dialogs
 * behind these live in other modules. Nothing here changes the template list itself.
 */
import { useSignal } from '@preact/signals';
import {
  Banknote,
  BellRing,
  Boxes,
  ClipboardList,
  Handshake,
  KeyRound,
  Package,
  ReceiptText,
  Users,
} from 'lucide-preact';
import type { NotificationTemplate } from '#contract/messaging/notification-requests.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid, Row, Stack, Toolbar } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { NotificationWording } from '#widgets/notification-wording/notification-wording.tsx';
import { openNewTemplateModal, openSendNotificationModal } from '../frame/openers.ts';
import { channelNames, openTemplateDetail, sendTestTemplate, templateName } from './template-dialog.tsx';
import { notificationTemplates, templateKey } from './templates.ts';
import './catalogue.css';

/**
 * Catalogue walks these values to decide which headings to draw and in what order. A new category
 * therefore needs an entry here and an icon under the same key in ICONS.
 */
const categories = vocabulary({
  Authentication: ['Authentication', 'Uthibitisho'],
  Sales: ['Sales', 'Mauzo'],
  Orders: ['Orders', 'Oda'],
  TRA: ['TRA', 'TRA'],
  HR: ['HR', 'Wafanyakazi'],
  CRM: ['CRM', 'CRM'],
  Inventory: ['Inventory', 'Stoki'],
  General: ['General', 'Jumla'],
});

/**
 * Looked up by category value, so the keys must stay the same as those of categories.
 */
const ICONS = {
  Authentication: KeyRound,
  Sales: Banknote,
  Orders: Package,
  TRA: ReceiptText,
  HR: Users,
  CRM: Handshake,
  Inventory: Boxes,
  General: ClipboardList,
};

/**
 * Copies the body with its placeholders unfilled. The outcome of writeClipboard picks the message,
 * so a refused copy is reported too.
 */
async function copyTemplateBody({ body }: NotificationTemplate): Promise<void> {
  if (await writeClipboard(body)) toast(lang('Template copied to clipboard', 'Kiolezo kimenakiliwa'));
  else toast(lang('Failed to copy', 'Imeshindwa kunakili'), 'error');
}

function TemplateCard({ template }: { template: NotificationTemplate }) {
  // Channels and variables may be absent; the empty defaults let the card draw without badges for
  // them.
  const { body, channels = [], variables = [] } = template;
  // Editing receives the whole template, while the test message is given only the key from
  // templateKey.
  const footer = (
    <Row gap="tight">
      <Button size="small" onClick={() => void openTemplateDetail(template)}>
        {WORDS.edit()}
      </Button>
      <Button
        size="small"
        title={lang('Copy template body', 'Nakili maandishi ya kiolezo')}
        onClick={() => copyTemplateBody(template)}
      >
        {lang('Copy', 'Nakili')}
      </Button>
      <Button
        size="small"
        title={lang('Send test SMS with this template', 'Tuma SMS ya majaribio kwa kiolezo hiki')}
        onClick={() => sendTestTemplate(templateKey(template))}
      >
        {lang('Send Test', 'Tuma Jaribio')}
      </Button>
    </Row>
  );
  // Splitting on a captured group keeps the placeholders, and they land at odd positions: 'Hi
  // {{name}}, bye' becomes 'Hi ', '{{name}}' and ', bye', so index 1 is marked. A body that starts
  // with a placeholder yields an empty first piece, which keeps the count right. Removing the
  // parentheses from the pattern would drop the placeholders from the text.
  return (
    <Card title={templateName(template)} footer={footer}>
      <Stack gap="small">
        <p class="template-body">
          {(body ?? '')
            .split(/(\{\{\w+\}\})/)
            .map((piece, index) => (index % 2 === 1 ? <mark class="template-variable">{piece}</mark> : piece))}
        </p>
        <Row gap="tight">
          {channels.map((channel) => (
            <Badge key={channel} tone={channel === 'whatsapp' ? 'success' : 'info'}>
              {channelNames.label(channel).toUpperCase()}
            </Badge>
          ))}
          {variables.length > 0 && (
            <Badge>{lang(counted(variables.length, 'var'), `vigezo ${variables.length}`)}</Badge>
          )}
        </Row>
      </Stack>
    </Card>
  );
}

/**
 * The filter and the search text are local to this component, so they start afresh whenever it is
 * mounted again.
 */
function Catalogue({ templates }: { templates: NotificationTemplate[] }) {
  const chosen = useSignal('all');
  const search = useSignal('');
  const text = search.value.trim().toLowerCase();
  // Name, id and body are joined with line breaks so that a match cannot run from the end of one
  // into the start of the next. An absent body joins as empty text, and an empty search matches
  // every template.
  const found = templates.filter((template) =>
    [templateName(template), template.id, template.body].join('\n').toLowerCase().includes(text),
  );
  // Grouping happens after the search, so the number in a heading counts matches and not all
  // templates of that category. An absent or empty category is filed under General.
  const byCategory = Map.groupBy(found, ({ category }) => category || 'General');
  // The order comes from the vocabulary, not from the templates. A category is shown if it has
  // matches and the filter is either 'all' or that category: with 'Sales' chosen, only Sales
  // passes.
  const shown = categories.values.filter(
    (category) => byCategory.has(category) && ['all', category].includes(chosen.value),
  );

  // The NotificationWording block at the end is drawn even when no template matches.
  return (
    <>
      <Toolbar>
        <SearchBox value={search.value} onInput={(typed) => (search.value = typed)} />
        <FilterSelect
          label={WORDS.category()}
          value={chosen.value}
          onChange={(category) => (chosen.value = category)}
          options={[{ value: 'all', label: lang('All categories', 'Makundi yote') }, ...categories.options()]}
        />
      </Toolbar>
      {shown.length === 0 && (
        <EmptyState compact>{lang('No template matches', 'Hakuna kiolezo kinacholingana')}</EmptyState>
      )}
      {shown.map((category) => (
        <Stack key={category} gap="small">
          <Row>
            <IconBox icon={ICONS[category]} />
            <h2 class="template-category">{`${categories.label(category)} (${byCategory.get(category)?.length})`}</h2>
          </Row>
          <Grid columns={3}>
            {byCategory.get(category)?.map((template) => (
              <TemplateCard key={template.id} template={template} />
            ))}
          </Grid>
        </Stack>
      ))}
      <NotificationWording module="messaging" />
    </>
  );
}

/**
 * Two empty states are kept apart: the one here means there are no templates at all, while the one
 * in Catalogue means the search or filter left none.
 */
export function View() {
  useFresh(notificationTemplates, 5000);
  return (
    <Screen
      id="tab-templates"
      title={lang('Templates', 'Violezo')}
      mainAction={{ label: lang('New template', 'Kiolezo kipya'), run: openNewTemplateModal }}
      moreActions={[
        { label: lang('Send notification', 'Tuma taarifa'), icon: BellRing, run: openSendNotificationModal },
      ]}
    >
      <Loaded
        resource={notificationTemplates}
        failed={lang('Failed to load notification templates.', 'Imeshindwa kupakia violezo vya taarifa.')}
      >
        {(templates) =>
          templates.length > 0 ? (
            <Catalogue templates={templates} />
          ) : (
            <EmptyState>{lang('No notification templates available.', 'Hakuna violezo vya taarifa.')}</EmptyState>
          )
        }
      </Loaded>
    </Screen>
  );
}
