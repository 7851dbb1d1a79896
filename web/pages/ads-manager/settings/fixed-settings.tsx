/*
 * Draws the two read-only cards of the settings page: the guardrails on ad writes and the set-up
 * of the AI operator. Both pass rows of label, note and value to one small layout component.
 * Nothing here sends a request or changes a setting; apart from the scope row, which follows the
 * chosen client, the rows are fixed text in the current language. A change in how the server
 * behaves must therefore be carried over to these texts by hand.
 */
import { ShieldCheck, Sparkles } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { activeClientId } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';

/**
 * Exported because the tab that opens the card uses the same word as the card's title.
 */
export const guardrailsWord = () => lang('Guardrails', 'Kinga');
/**
 * Reads the active client at each call, so it must be called while drawing. With no client chosen,
 * the scope is the whole tenant workspace.
 */
export const scopeName = () =>
  activeClientId.value ? lang('Selected client', 'Mteja aliyechaguliwa') : lang('Tenant workspace', 'Kampuni nzima');

/**
 * Each row is a tuple in the order label, note, value, and the value may be plain text or an
 * element. The label is also the row's key, so two rows of one card must not share a label.
 */
function Settings({ rows }: { rows: [label: string, note: string, value: ComponentChildren][] }) {
  return (
    <Stack>
      {rows.map(([label, note, value]) => (
        <Row key={label} justify="between">
          <div>
            <strong>{label}</strong>
            <div class="muted">{note}</div>
          </div>
          <div>{value}</div>
        </Row>
      ))}
    </Stack>
  );
}

/**
 * Describes limits that are held on the server; this component enforces none of them. The budget
 * and live-write rows give the names of the server settings, not their current values.
 */
export function Guardrails() {
  // Fixed markup used by two rows. It doesn't depend on any data, so it reads "On" whatever the
  // server is set to.
  const on = <Badge tone="success">{lang('On', 'Imewashwa')}</Badge>;
  return (
    <Card
      title={guardrailsWord()}
      icon={ShieldCheck}
      description={lang(
        'Enforced server-side (ADS_* environment) before any launch, budget or creative write reaches Meta, Google or X. The AI operator cannot exceed them.',
        'Seva huzisimamia (mipangilio ya ADS_*) kabla uzinduzi, bajeti au tangazo halijafika Meta, Google au X. AI haiwezi kuzivuka.',
      )}
    >
      <Settings
        rows={[
          [
            lang('Max daily budget (ceiling)', 'Bajeti ya juu kwa siku (kikomo)'),
            lang('AI cannot exceed this per day', 'AI haiwezi kuzidi hapa kwa siku'),
            'ADS_MAX_DAILY_BUDGET_TZS',
          ],
          [
            lang('Live platform writes', 'Uchapishaji kwenye majukwaa'),
            lang(
              'ADS_LIVE_WRITES_ENABLED — off = safe dry-run',
              'ADS_LIVE_WRITES_ENABLED — ikizimwa = majaribio salama',
            ),
            <Badge key="managed">{lang('Server-managed', 'Huwekwa na seva')}</Badge>,
          ],
          [
            lang('Approval required for all writes', 'Kila badiliko linahitaji idhini'),
            lang('Launch & budget changes staged for sign-off', 'Uzinduzi na mabadiliko ya bajeti husubiri idhini'),
            on,
          ],
          [
            lang('Ad-policy pre-checks', 'Ukaguzi wa sera za matangazo'),
            lang(
              'AI flags likely policy violations before submit',
              'AI huonya kuhusu ukiukaji wa sera kabla ya kutuma',
            ),
            on,
          ],
        ]}
      />
    </Card>
  );
}

/**
 * The scope row is the one that varies with the page's state, through scopeName. Its description
 * speaks of the guardrails "above", though each card is shown in a tab of its own.
 */
export function Operator() {
  return (
    <Card
      title={ADS_WORDS.operator()}
      icon={Sparkles}
      description={lang(
        'The AI operator drafts, analyses and recommends. Platform writes still respect the guardrails and approval state above.',
        'AI huandaa rasimu, huchambua na hupendekeza. Mabadiliko kwenye majukwaa bado hufuata kinga na idhini.',
      )}
    >
      <Settings
        rows={[
          [lang('AI provider', 'Mtoa huduma wa AI'), 'Claude / GPT-4o / MiniMax', 'VEXLA_AI_PROVIDER'],
          [
            lang('Autonomy mode', 'Kiwango cha uhuru'),
            lang('vs autonomous within caps', 'badala ya kujiendesha ndani ya vikomo'),
            lang('Manual (recommend → approve)', 'Kwa mkono (pendekeza → idhinisha)'),
          ],
          [
            lang('Default ad language', 'Lugha ya matangazo'),
            lang('EN / SW bilingual copy', 'Maandishi ya EN / SW'),
            lang('Swahili + English', 'Kiswahili + Kiingereza'),
          ],
          [ADS_WORDS.scope(), lang('Agency scoping', 'Wigo wa wakala'), scopeName()],
        ]}
      />
    </Card>
  );
}
