/*
 * Lists the designs available for the current document type and lets one be picked. The active
 * design is read from the editor's entry, and a click passes a changed entry back through the
 * editor, so nothing is stored here.
 */
import { lang } from '#core/language.ts';
import { type Design, getTemplateOptions } from '#documents/templates/design-library.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { PictureChoice, PictureChoices } from '#ui/display/picture-choice.tsx';
import { typeLabel } from './document-types.ts';
import { designOf, withDesign } from './template-entries.ts';
import type { TemplateEditor } from './use-template-editor.ts';
import './design-gallery.css';

/**
 * Drawn with plain spans and no image: the accent colour reaches the stylesheet as --ink and the
 * family as a data attribute. It is hidden from screen readers, since the choice already has a
 * name and description.
 */
function Thumbnail({ design }: { design: Design }) {
  return (
    <span class="design-thumbnail" data-family={design.family} style={{ '--ink': design.accent }} aria-hidden="true">
      <span class="design-thumbnail-head" />
      <span class="design-thumbnail-rows" />
      <span class="design-thumbnail-total" />
    </span>
  );
}

export function DesignGallery({ type, entry, change }: TemplateEditor) {
  const title = lang('Design', 'Muundo');
  const designs = getTemplateOptions(type);
  const name = typeLabel(type).toLowerCase();
  // Selection compares ids with the entry's template. A click changes the entry and submits
  // nothing, so the choice stays unsaved until the form is saved.
  return (
    <Card
      title={title}
      description={lang(
        `${designs.length} designs available for ${name}.`,
        `Miundo ${designs.length} inapatikana kwa ${name}.`,
      )}
      actions={<Badge tone="accent">{lang('Active: ', 'Unaotumika: ') + designOf(type, entry.template)?.name}</Badge>}
    >
      <PictureChoices label={title}>
        {designs.map((design) => (
          <PictureChoice
            key={design.id}
            picture={<Thumbnail design={design} />}
            name={design.name}
            description={design.description}
            selected={design.id === entry.template}
            onClick={() => change(withDesign(type, entry, design))}
          />
        ))}
      </PictureChoices>
    </Card>
  );
}
