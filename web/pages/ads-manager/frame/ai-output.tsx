import { Sparkles } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import type { SandboxNoted } from '#contract/ads-manager/ai-requests.ts';
import type { Result } from '#core/request.ts';
import { Badge } from '#ui/badge.tsx';
import { Row, Stack } from '#ui/layout.tsx';
import { Notice } from '#ui/notice.tsx';
import { Text } from '#ui/text.tsx';
import { friendlyError, generalError } from './failures.ts';

export interface AiOutput {
  value: ComponentChildren;
}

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
  if (latestAsk.get(output) !== reply) return;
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
