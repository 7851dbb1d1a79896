/*
 * Fills an output holder with the progress and then the outcome of an AI request. `latestAsk`
 * remembers the newest reply per holder, which settles who may write when several requests
 * overlap.
 */
import { Sparkles } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import type { SandboxNoted } from '#contract/ads-manager/ai-requests.ts';
import type { Result } from '#core/requests/request.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { friendlyError, generalError } from './failures.ts';

export interface AiOutput {
  value: ComponentChildren;
}

/**
 * Keyed weakly, so an output that is no longer used can be collected along with its entry.
 */
const latestAsk = new WeakMap<AiOutput, object>();

/** Shows a working line in `output`, then what `draw` makes of the answer. A later question takes its place. */
export async function showAiAnswer<Data extends SandboxNoted>(
  output: AiOutput,
  working: string,
  reply: Promise<Result<Data>>,
  draw: (data: Data) => ComponentChildren,
): Promise<void> {
  latestAsk.set(output, reply);
  output.value = (
    <Row>
      <Badge tone="highlight" icon={Sparkles}>
        AI
      </Badge>
      {working}…
    </Row>
  );
  const result = await reply;
  // A slower, older reply stops here, so it cannot overwrite the newer one's working line or
  // answer.
  if (latestAsk.get(output) !== reply) return;
  // An answer from which `draw` makes nothing is shown as a general error.
  const drawn = result.ok && draw(result.data);
  output.value = drawn ? (
    <Stack gap="tight">
      {drawn}
      <Text size="small" tone="neutral">
        {result.data.sandboxNote}
      </Text>
    </Stack>
  ) : (
    <Notice tone="danger">{result.ok ? generalError() : friendlyError(result)}</Notice>
  );
}
