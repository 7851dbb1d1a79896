/*
 * Draws the form for an ad's wording, one platform at a time. WordsEditor settles on a platform,
 * reads the words of that platform from the draft and hands them down with an `edit` callback;
 * Google gets lists of lines, the others a headline and a main text. The components here keep no
 * state: a change travels up as a partial Words, through changeWords into flow.change, and comes
 * back down with the next draft.
 */
import { Plus, X } from 'lucide-preact';
import { platformLabel } from '#contract/ads-manager/account.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import type { LoadedDraft, Words } from '../draft/draft.ts';
import { leadingNetwork, networksOf, platformsOf } from '../draft/targets.ts';
import { changeWords, GOOGLE_LIMITS, mainTextLabel, wordsOf } from '../draft/words.ts';
import type { OfFlow } from '../flow.ts';
import { LinkField } from './links.tsx';

interface WordsProps {
  words: Words;
  /**
   * Takes just the fields that changed, so an input can report its own field without knowing the
   * rest.
   */
  edit: (changes: Partial<Words>) => void;
}

const headlineWord = () => lang('Headline', 'Kichwa');
/**
 * Counts UTF-16 units, as the HTML maxLength attribute does, so one emoji may count as 2. `most`
 * is only printed and holds nothing back.
 */
const counter = (text: string, most: number) => `${text.length}/${most}`;

/** `holds` is what the headline box takes; the other figures are only advice. */
function limitsOn(platform: string) {
  // The base that the other platforms are spread from. Its main label is already worked out for
  // the platform asked about, so the spread copies keep the right one.
  const meta = {
    headline: headlineWord(),
    holds: 80,
    advised: 40,
    main: mainTextLabel(platform),
    mainAdvised: 125,
  };
  // Later keys win over the spread ones: linkedin ends up with holds 70, advised 70 and
  // mainAdvised 300.
  const short = { ...meta, holds: 70, advised: 70 };
  if (platform === 'x')
    return {
      ...short,
      headline: lang('Card headline', 'Kichwa cha kadi'),
      mainAdvised: 250,
    };
  // A platform other than x, linkedin and meta falls through to the last case: a box of 40, with
  // the 125 advised for the main text.
  if (platform === 'linkedin') return { ...short, mainAdvised: 300 };
  return platform === 'meta' ? meta : { ...meta, holds: 40 };
}

export const WORDS_ID = 'axWords';

interface LineInputsProps {
  title: string;
  hint?: string;
  lineName: string;
  lines: string[];
  /**
   * The number of lines at which the add button goes away. A list that is already longer is still
   * drawn in full.
   */
  most: number;
  longest: number;
  onChange: (lines: string[]) => void;
}

/**
 * Never changes `lines` in place: `with`, `toSpliced` and the spread each give onChange a new
 * array. The last remaining line has no remove button, and an empty list shows only the add
 * button. Adding appends an empty string, so the caller must expect blank lines in what it gets.
 */
function LineInputs({ title, hint, lineName, lines, most, longest, onChange }: LineInputsProps) {
  return (
    <Stack gap="tight">
      <Row>
        <Text strong>{title}</Text>
        <Text size="small" tone="neutral">
          {hint}
        </Text>
      </Row>
      {lines.map((line, index) => {
        const name = `${lineName} ${index + 1}`;
        // Keyed by position, since lines have no id and two new blank ones are equal. With the
        // text as key, each keystroke would make a new input and lose the focus.
        return (
          <div key={index} class="flow-line">
            <TextField
              class="flow-grow"
              aria-label={name}
              placeholder={name}
              maxLength={longest}
              suffix={counter(line, longest)}
              value={line}
              onChange={(text) => onChange(lines.with(index, text))}
            />
            {lines.length > 1 && (
              <IconButton
                icon={X}
                size="small"
                label={WORDS.remove()}
                onClick={() => onChange(lines.toSpliced(index, 1))}
              />
            )}
          </div>
        );
      })}
      {lines.length < most && (
        <Row>
          <Button variant="link" size="small" icon={Plus} onClick={() => onChange([...lines, ''])}>
            {lang('Add another', 'Ongeza kingine')}
          </Button>
        </Row>
      )}
    </Stack>
  );
}

function GoogleWords({ draft, words, edit }: WordsProps & { draft: LoadedDraft }) {
  // True as soon as search is among the networks, whereas the extra fields below depend on the
  // leading network. A draft with search in it but another network leading gets both the longer
  // headline list and the extra fields.
  const searches = networksOf(draft).includes('search');
  return (
    <>
      <LineInputs
        title={lang('Headlines', 'Vichwa')}
        hint={searches ? lang('3–15, Google mixes them', '3–15, Google huvichanganya') : lang('Up to 5', 'Hadi 5')}
        lineName={headlineWord()}
        lines={words.headlines}
        most={searches ? GOOGLE_LIMITS.headlines : GOOGLE_LIMITS.offSearch}
        longest={GOOGLE_LIMITS.headline}
        onChange={(headlines) => edit({ headlines })}
      />
      <LineInputs
        title={lang('Descriptions', 'Maelezo')}
        lineName={WORDS.description()}
        lines={words.descriptions}
        most={GOOGLE_LIMITS.descriptions}
        longest={GOOGLE_LIMITS.description}
        onChange={(descriptions) => edit({ descriptions })}
      />
      {leadingNetwork(draft) !== 'search' && (
        <>
          <TextField
            label={lang('Long headline', 'Kichwa kirefu')}
            maxLength={90}
            suffix={counter(words.longHeadline, 90)}
            value={words.longHeadline}
            onChange={(longHeadline) => edit({ longHeadline })}
          />
          <TextField
            label={lang('Business name', 'Jina la biashara')}
            placeholder={draft.companyName}
            maxLength={25}
            value={words.businessName}
            onChange={(businessName) => edit({ businessName })}
          />
        </>
      )}
    </>
  );
}

/**
 * The headline is held to `limits.holds` but counted against `limits.advised`: on meta, 52
 * characters fit the box of 80 and read "52/40". The main text has no maxLength, so its figure is
 * advice alone.
 */
function PlainWords({ platform, words, edit }: WordsProps & { platform: string }) {
  const limits = limitsOn(platform);
  return (
    <>
      <TextField
        label={limits.headline}
        maxLength={limits.holds}
        suffix={counter(words.headline, limits.advised)}
        value={words.headline}
        onChange={(headline) => edit({ headline })}
      />
      <TextAreaField
        label={limits.main}
        rows={4}
        hint={counter(words.primary, limits.mainAdvised)}
        value={words.primary}
        onChange={(primary) => edit({ primary })}
      />
    </>
  );
}

export function WordsEditor({ flow }: OfFlow) {
  const { draft } = flow;
  const platforms = platformsOf(draft);
  // A copyTab that is not among the draft's platforms gives way to the first of them, and an empty
  // list to 'meta', so there is always a platform to read words for.
  const platform = platforms.find((each) => each === draft.copyTab) ?? platforms[0] ?? 'meta';
  const shared = {
    words: wordsOf(draft, platform),
    // Reads flow.draft when the edit happens, not the `draft` taken at this render, so the change
    // builds on what the flow holds at that moment.
    edit: (changes: Partial<Words>) => flow.change(changeWords(flow.draft, platform, changes)),
  };
  return (
    <Stack id={WORDS_ID}>
      {platforms.length > 1 && (
        <Tabs
          label={lang('Words for each platform', 'Maneno ya kila jukwaa')}
          options={platforms.map((value) => ({ value, label: platformLabel(value) }))}
          value={platform}
          onChange={(copyTab) => flow.change({ copyTab })}
        />
      )}
      {platform === 'google' ? (
        <GoogleWords draft={draft} {...shared} />
      ) : (
        <PlainWords platform={platform} {...shared} />
      )}
      <LinkField flow={flow} platform={platform} />
    </Stack>
  );
}
