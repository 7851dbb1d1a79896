/*
 * Provides two inputs for the web addresses of the ads: one collects the links on offer, the other
 * sets the link for a single platform. Both pass the current draft to helpers from the links
 * module and hand the result to flow.change, so the link rules stay out of the components. Links
 * collected in the first become quick picks in the second once there is more than one.
 */
import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';
import { Chip } from '#ui/form/chip.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { addLink, leaveLink, linkFor, removeLink, shortLink, typeLink } from '../draft/links.ts';
import type { OfFlow } from '../flow.ts';

export function OfferedLinks({ flow }: OfFlow) {
  // Holds the unfinished text apart from the draft, which sees it when the user presses Enter or
  // leaves the field.
  const text = useSignal('');
  const { links } = flow.draft;

  function add() {
    // The text is cleared when flow.change gives a truthy answer; otherwise it stays for the user
    // to correct. After Enter has added a link the field is empty, so the blur that follows adds
    // nothing.
    if (text.value.trim() && flow.change(addLink(flow.draft, text.value))) text.value = '';
  }

  return (
    <Stack gap="small">
      <TextField
        label={lang('Your website or other links', 'Tovuti yako au viungo vingine')}
        placeholder="duka.co.tz"
        field={text}
        onBlur={add}
        onKeyDown={({ key }) => key === 'Enter' && add()}
      />
      {links.length > 0 && (
        <Row gap="tight">
          {links.map((link) => (
            <span key={link} title={link}>
              <Chip label={shortLink(link, 34)} onRemove={() => flow.change(removeLink(flow.draft, link))} />
            </span>
          ))}
        </Row>
      )}
      {links.length > 1 && (
        <Text size="small" tone="neutral">
          {lang(
            'AI sends each ad to the link that fits it best. You can change any of them on the ad.',
            'AI hupeleka kila tangazo kwenye kiungo kinachofaa zaidi. Unaweza kubadili chochote kwenye tangazo.',
          )}
        </Text>
      )}
    </Stack>
  );
}

/**
 * The hint explaining a link is shown while linkBy has an entry for this platform. Leaving the
 * field runs leaveLink on the latest draft, after the typing has been stored.
 */
export function LinkField({ flow, platform }: OfFlow & { platform: string }) {
  const { draft } = flow;
  const current = linkFor(draft, platform);
  // Typing and the quick picks share this path, so a picked link is recorded in the same way as a
  // typed one.
  const type = (link: string) => flow.change(typeLink(flow.draft, platform, link));
  return (
    <Stack gap="tight">
      <TextField
        type="url"
        label={lang('Link', 'Kiungo')}
        placeholder="https://"
        hint={draft.linkBy[platform] && draft.linkWhy[platform]}
        value={current}
        onChange={type}
        onBlur={() => flow.change(leaveLink(flow.draft, platform))}
      />
      {draft.links.length > 1 && (
        <Row gap="tight">
          {draft.links.map((link) => (
            <button
              key={link}
              type="button"
              class="flow-idea"
              title={link}
              aria-pressed={link === current}
              onClick={() => type(link)}
            >
              {shortLink(link, 28)}
            </button>
          ))}
        </Row>
      )}
    </Stack>
  );
}
