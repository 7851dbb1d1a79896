/*
 * Sets up the shared kind screen for issued inputs, with a search box and two counts taken from
 * the full list.
 */
import { isRecoverable } from '#contract/farming/scheme.ts';
import { lang } from '#core/language.ts';
import { KindScreen } from './kind-list.tsx';
import { inputKind } from './record-kinds.ts';

/**
 * Both figures count records, not quantities or money: three issues of which two are recoverable
 * give 3 and 2. A fully returned input, whose quantity is 0, still counts in the first figure
 * because nothing filters it out.
 */
export function View() {
  return (
    <KindScreen
      kind={inputKind}
      tab="inputs"
      title={lang('Input Distribution', 'Pembejeo')}
      description={lang('Open an input to inspect details.', 'Fungua pembejeo uone maelezo yake.')}
      form={{ label: lang('Issue Input', 'Toa Pembejeo'), type: 'inputs' }}
      figures={(inputs) => [
        {
          label: lang('Input records', 'Rekodi za pembejeo'),
          value: inputs.length,
          caption: lang('issued to farmers', 'zilizotolewa kwa wakulima'),
        },
        {
          label: lang('Recoverable', 'Za kukatwa'),
          value: inputs.filter(isRecoverable).length,
          caption: lang('tracked for recovery', 'hukatwa kwenye malipo'),
        },
      ]}
      searchId="cfInputSearch"
      search={lang('Search inputs...', 'Tafuta pembejeo...')}
      emptyTitle={lang('No input records yet', 'Bado hakuna pembejeo zilizotolewa')}
      empty={lang('Use + Issue Input to add one.', 'Tumia + Toa Pembejeo kuongeza.')}
    />
  );
}
