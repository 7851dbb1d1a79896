/*
 * Takes a brief in a one-line form and passes it to another section through the shared handedBrief
 * signal. What is typed stays in a local signal until the form is submitted.
 */
import { useSignal } from '@preact/signals';
import { Sparkles } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { handedBrief } from '../omni/handed-brief.ts';
import './brief-bar.css';

/** Hands a brief to the omnichannel section, which opens its form with it. */
export function BriefBar() {
  const brief = useSignal('');
  function handOver(event: Event) {
    // Without this the browser would submit the form itself and reload the page, losing the brief.
    event.preventDefault();
    // Set before the section is shown, so the brief is already there when that section reads it.
    handedBrief.value = brief.value.trim();
    showSection('omni');
  }
  return (
    <form class="vxmh-repeat" onSubmit={handOver}>
      <Row wrap={false} class="ads-brief-bar">
        <TextField
          aria-label={lang('What are you advertising?', 'Unatangaza nini?')}
          placeholder={lang(
            'What are you advertising? AI drafts it for every platform.',
            'Unatangaza nini? AI itaandaa rasimu za kila jukwaa.',
          )}
          field={brief}
          maxLength={2000}
        />
        <Button type="submit" icon={Sparkles} disabled={!brief.value.trim()}>
          {lang('Build with AI', 'Unda kwa AI')}
        </Button>
      </Row>
    </form>
  );
}
