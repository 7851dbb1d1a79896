/*
 * Lays out the assistant page: a notice on data access, the chat with its usage line, and beside
 * them the report templates and earlier sessions. The panels hold no state of their own but read
 * the resources and the conversation signal of conversation.ts. A click on a template sends a
 * question through ask, and the session buttons resume or delete through the functions there, so
 * the chat follows without being told by the panel.
 */
import { CircleCheck, Lock, Upload, X } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { companyName } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { CpaScreen } from '../cpa-screen.tsx';
import { ask, ChatBox } from './chat-box.tsx';
import { conversation, cpaDeleteSession, cpaResumeSession, history, limits, templates, usage } from './conversation.ts';

function BoundaryNotice() {
  // True as soon as a limits reply is held; the values in it are not read here. Before that, the
  // notice carries the lock icon and the longer sentence, which brings its own full stop.
  const isConfirmed = limits.data !== undefined;
  const scope = lang(
    ' — your accounting, inventory, HR, payments, and CRM data. It cannot access other tenants, server files, or external systems.',
    ' — data ya uhasibu, bidhaa, wafanyakazi, malipo na CRM. Haiwezi kufikia kampuni nyingine, mafaili ya seva wala mifumo ya nje.',
  );
  return (
    <Notice icon={isConfirmed ? CircleCheck : Lock}>
      <strong>{lang('Tenant data boundary:', 'Mpaka wa data ya kampuni:')}</strong>{' '}
      {lang('AI can only access data belonging to', 'AI inaweza kufikia tu data ya')}{' '}
      <strong>{companyName() || lang('your company', 'kampuni yako')}</strong>
      {isConfirmed ? '.' : scope}
    </Notice>
  );
}

function UsageLine() {
  if (!usage.data) return null;
  // Missing counts are taken as 0. With 3 records, 1200 input and 300 output tokens, the line
  // reports 3 queries and 1500 tokens; with 0 records the badge reads "In Preparation", whatever
  // the token counts are.
  const { recordCount = 0, totalInputTokens = 0, totalOutputTokens = 0 } = usage.data;
  const [queries, tokens] = [formatNumber(recordCount), formatNumber(totalInputTokens + totalOutputTokens)];
  return (
    <Row>
      {recordCount > 0 ? (
        <Badge tone="success">{lang('Usage Tracked', 'Matumizi Yanafuatiliwa')}</Badge>
      ) : (
        <Badge tone="warning">{lang('In Preparation', 'Inaandaliwa')}</Badge>
      )}
      <Text size="small" tone="neutral">
        {lang(`Queries: ${queries} · Tokens: ${tokens}`, `Maswali: ${queries} · Tokeni: ${tokens}`)}
      </Text>
    </Row>
  );
}

function Templates() {
  // Hides the card only for a list known to be empty. With no data yet the length is undefined, so
  // the card is drawn and Loaded handles the state of the resource.
  if (templates.data?.length === 0) return null;
  // Sent as an ordinary chat message in the user's language, with the operation key in brackets
  // after the name. Since it goes through ask, a click does nothing while an answer is awaited.
  const run = (name: string, key: string) =>
    ask(lang(`Prepare the report "${name}" (${key}).`, `Andaa ripoti "${name}" (${key}).`));
  return (
    <Card flush id="cpaTemplatesPanel" title={lang('Report Templates', 'Violezo vya Ripoti')}>
      <Loaded resource={templates}>
        {(all) => (
          <ItemList>
            {all.map(({ operationKey, displayName, description }) => (
              <Item
                title={displayName}
                detail={description ?? lang('Generate report', 'Tengeneza ripoti')}
                onClick={() => run(displayName, operationKey)}
              />
            ))}
          </ItemList>
        )}
      </Loaded>
    </Card>
  );
}

function SessionHistory() {
  // Unlike the templates, this card also stays away during loading. A failed load is not hidden by
  // the status check, which leaves it to Loaded.
  if (history.state.value.status === 'loading' || history.data?.length === 0) return null;
  const buttons = (sessionId: string) => (
    <>
      <Button size="small" onClick={() => cpaResumeSession(sessionId)}>
        {lang('Resume', 'Endelea')}
      </Button>
      <IconButton
        size="small"
        icon={X}
        label={lang('Delete session', 'Futa mazungumzo')}
        onClick={() => cpaDeleteSession(sessionId)}
      />
    </>
  );
  // The badge numbers are positions in the list, so they shift when a session is added or deleted.
  // The sessionId identifies the row, and the one equal to the open conversation's is marked;
  // before the first question there is no such id.
  return (
    <Card flush id="cpaSessionsPanel" title={lang('Session History', 'Historia ya Mazungumzo')}>
      <Loaded resource={history}>
        {(sessions) => (
          <ItemList>
            {sessions.map(({ sessionId, createdAt }, place) => (
              <Item
                key={sessionId}
                leading={<Badge>{place + 1}</Badge>}
                title={lang('Chat Session', 'Mazungumzo')}
                detail={`${formatDateTime(createdAt) || '—'} · Vexla AI`}
                selected={sessionId === conversation.value.sessionId}
                trailing={buttons(sessionId)}
              />
            ))}
          </ItemList>
        )}
      </Loaded>
    </Card>
  );
}

export function View() {
  const title = lang('AI Research Assistant', 'Msaidizi wa Utafiti wa AI');
  // The upload action is named by a string and not imported, so a search for imports of the
  // dialog's function does not lead to this button.
  const upload = (
    <Button size="small" icon={Upload} onClick={() => runPageAction('cpaUploadDocument')}>
      {lang('Upload Document', 'Pakia Hati')}
    </Button>
  );
  return (
    <CpaScreen title={title}>
      <BoundaryNotice />
      <Grid columns="main-side" align="start">
        <Card
          title={title}
          description={lang(
            'Powered by Vexla AI · Tenant-isolated',
            'Inaendeshwa na Vexla AI · Data ya kampuni yako pekee',
          )}
          actions={upload}
        >
          <ChatBox />
          <UsageLine />
        </Card>
        <Stack>
          <Templates />
          <SessionHistory />
        </Stack>
      </Grid>
    </CpaScreen>
  );
}
