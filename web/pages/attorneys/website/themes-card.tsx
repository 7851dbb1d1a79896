/*
 * Offers the themes, and below them the firm's stored templates and revisions of its site.
 * Applying a theme changes the editor alone and leaves the site unsaved. Forking a theme or
 * restoring a copy calls the server, and the site in the reply replaces what is being edited. Both
 * of those go through `replaceSite`, which gives a confirmation text when there are unsaved
 * changes.
 */
import { Palette } from 'lucide-preact';
import type { SiteCopy } from '#contract/attorneys/website/site.ts';
import { type Theme, THEME_CATALOG, themeById, withTheme } from '#contract/attorneys/website/themes.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Fold } from '#ui/display/fold.tsx';
import { Item, ItemList, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';
import { firmVocabulary } from '../labels/terms.ts';
import { aiBusy, editor, editorFields, replaceSite } from './studio-state.ts';

const serverThemes = firm.list('GET /attorneys/firm-themes', 'themes?');

const templateKinds = firmVocabulary({
  ai_custom: ['AI custom', 'Ya AI'],
  theme_fork: ['Theme fork', 'Nakala ya mandhari'],
  custom: ['Custom', 'Maalum'],
  stock: ['Stock', 'Ya kawaida'],
});

/**
 * The keys are the label texts that copies carry, so a lookup by the stored label finds its
 * translation.
 */
const revisionLabels = vocabulary<string>({
  'Before new template': ['Before new template', 'Kabla ya kiolezo kipya'],
  'Before save': ['Before save', 'Kabla ya kuhifadhi'],
  Snapshot: ['Snapshot', 'Nakala'],
});

/**
 * A theme without an entry here shows its own description in Swahili too.
 */
const SWAHILI_DESCRIPTIONS: Partial<Record<string, string>> = {
  counsel_hq: 'Buluu iliyokolea na dhahabu',
  harbour: 'Kijani-bahari, yenye pembe za mviringo',
  chambers: 'Nyekundu iliyokolea juu ya nyeupe',
};

/** The server's themes, each completed from the catalogue; the catalogue alone when it tells none. */
function offeredThemes(): Theme[] {
  // The server's `bodyFont` is taken out of the theme and becomes `fontFamily`, ahead of a
  // `fontFamily` the theme may also have.
  const told = (serverThemes.data ?? []).map(({ bodyFont, ...theme }) => {
    // Empty values are dropped, because in the spread below they would overwrite the catalogue's.
    // A theme told with a name and an empty `primary` keeps its new name and gets the catalogue's
    // colour.
    const filled = Object.entries({ ...theme, fontFamily: bodyFont || theme.fontFamily }).filter(([, value]) => value);
    return { ...themeById(theme.id), ...Object.fromEntries(filled) };
  });
  // Data that hasn't loaded also counts as an empty list, so the catalogue shows in the meantime.
  return told.length > 0 ? told : THEME_CATALOG;
}

function forkTheme(themeKey: string) {
  // The name is taken from the editor, so it may be one that isn't saved yet; an empty name is
  // passed as undefined. `as const` keeps the type at literal `true` instead of widening it to
  // boolean.
  const body = { themeKey, firmName: editor.value.firmName || undefined, preserveCopy: true as const };
  return replaceSite(
    () => firm.call('POST /attorneys/firm-site-templates/fork', { body }),
    lang('New custom template forked from design system', 'Kiolezo kipya kimenakiliwa kutoka kwenye mandhari'),
  );
}

function ThemeItem({ theme }: { theme: Theme }) {
  // Follows the editor and not the saved site, so the badge moves as soon as a theme is applied.
  const isInUse = editorFields.themeKey.value === theme.id;
  return (
    <Item
      title={
        <>
          {theme.name} {isInUse && <Badge tone="accent">{lang('In use', 'Inatumika')}</Badge>}
        </>
      }
      detail={lang(theme.desc, SWAHILI_DESCRIPTIONS[theme.id] ?? theme.desc)}
      leading={<Palette size={28} color={theme.primary} fill={theme.accent} aria-hidden="true" />}
      trailing={
        <ActionButtons
          inline={1}
          actions={[
            { label: lang('Apply', 'Tumia'), run: () => void (editor.value = withTheme(editor.value, theme)) },
            { label: lang('Fork', 'Nakili'), disabled: aiBusy.value, run: () => forkTheme(theme.id) },
          ]}
        />
      }
    />
  );
}

/**
 * The whole copy is passed as the parameters, and its `copyId` is the one the path names.
 */
function restore(copy: SiteCopy) {
  return replaceSite(
    () => firm.call('POST /attorneys/firm-site-copies/:copyId/restore', { params: copy, body: {} }),
    lang('Website restored', 'Tovuti imerejeshwa'),
  );
}

/**
 * Templates and revisions come from the same request and are told apart by `kind`: a copy that has
 * one is a template, a copy without one is a revision. The filter runs before `ShortList`, so its
 * limit of 20 concerns one sort alone. A label that is blank after trimming is shown as
 * `Snapshot`.
 */
function Copies({ areTemplates }: { areTemplates: boolean }) {
  return (
    <Loaded resource={firm.useList('GET /attorneys/firm-site-copies', 'copies?')}>
      {(copies) => (
        <ShortList most={20} empty={lang('None yet', 'Bado hakuna')}>
          {copies
            .filter(({ kind }) => Boolean(kind) === areTemplates)
            .map((copy) => (
              <Item
                key={copy.copyId}
                title={revisionLabels.label(copy.label.trim() || 'Snapshot')}
                detail={dotted(copy.kind && templateKinds.label(copy.kind), formatDateTime(copy.createdAt))}
                trailing={<ActionButtons actions={[{ label: WORDS.restore(), run: () => restore(copy) }]} />}
              />
            ))}
        </ShortList>
      )}
    </Loaded>
  );
}

/**
 * The themes are worked out anew at each render, so the catalogue gives way once the server's list
 * is there.
 */
export function ThemesCard() {
  return (
    <Card title={lang('Themes', 'Mandhari')}>
      <Stack gap="small">
        <ItemList>
          {offeredThemes().map((theme) => (
            <ThemeItem key={theme.id} theme={theme} />
          ))}
        </ItemList>
        <Fold title={lang('Your templates', 'Violezo vyako')}>
          <Copies areTemplates />
        </Fold>
        <Fold title={lang('Revisions', 'Matoleo ya awali')}>
          <Copies areTemplates={false} />
        </Fold>
      </Stack>
    </Card>
  );
}
