/*
 * Shows the actions that the assistant proposes as cards, each with its arguments, state and
 * outcome. The cards hold no state of their own: the buttons call the approval functions, which
 * update the calls that are drawn here. Buttons for the whole group appear below the cards when
 * several calls wait.
 */
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { isWaiting, type PanelCall } from '../panel-state.ts';
import { approveAll, approveOne, reject } from './approvals.ts';
import { actionTitle, summarizeActionValue } from './call-summary.ts';
import { extractedProduct, ProductCard } from './product-card.tsx';
import { ToolResult, ValueRows } from './tool-result.tsx';

/**
 * `unconfirmed` and `rejecting` are set by the approval code: the first when nobody can tell
 * whether an action ran, the second while a rejection is on its way.
 */
const callStatuses = vocabulary({
  pending: ['Waiting', 'Inasubiri', 'warning'],
  approved: ['Approved', 'Imeidhinishwa', 'info'],
  executed: ['Done', 'Imekamilika', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  unconfirmed: ['Not confirmed', 'Haijathibitishwa', 'warning'],
  rejecting: ['Rejecting…', 'Inakataa…'],
  rejected: ['Rejected', 'Imekataliwa'],
});

function ActionCard({ call }: { call: PanelCall }) {
  // A call from which a product can be read gets its own card, which replaces everything below.
  const product = extractedProduct(call);
  if (product) return <ProductCard call={call} product={product} />;

  const { label, tone } = callStatuses.look(call.status);
  // Argument names are shown as they came; only the values are shortened for reading.
  const rows = Object.entries(call.arguments).map(([key, value]) => ({
    label: key,
    value: summarizeActionValue(value),
  }));
  // An error shows under any status, since a call that still waits can carry one after an
  // unanswered approval.
  return (
    <div class="ai-mode-action">
      <div class="ai-mode-action-title">
        <strong>{actionTitle(call.name)}</strong>
        <Badge tone={tone}>{label}</Badge>
      </div>
      <ValueRows rows={rows} />
      {call.status === 'executed' && <ToolResult result={call.result} />}
      {call.error && <Text tone="danger">{call.error}</Text>}
      {isWaiting(call) && (
        <Row>
          <Button class="ai-mode-btn-approve" size="small" variant="primary" onClick={() => approveOne(call)}>
            {WORDS.approve()}
          </Button>
          <Button class="ai-mode-btn-reject" size="small" onClick={() => reject([call])}>
            {WORDS.reject()}
          </Button>
        </Row>
      )}
    </div>
  );
}

/**
 * With three calls of which one waits, only that card has buttons. The group buttons pass the full
 * list, and the approval code picks out those still waiting.
 */
export function ActionCards({ calls }: { calls: PanelCall[] }) {
  return (
    <>
      {calls.map((call) => (
        <ActionCard key={call.id} call={call} />
      ))}
      {calls.filter(isWaiting).length > 1 && (
        <Row>
          <Button class="ai-mode-btn-approve-all" size="small" variant="primary" onClick={() => approveAll(calls)}>
            {lang('Approve all', 'Idhinisha zote')}
          </Button>
          <Button class="ai-mode-btn-reject-all" size="small" onClick={() => reject(calls)}>
            {lang('Reject all', 'Kataa zote')}
          </Button>
        </Row>
      )}
    </>
  );
}
