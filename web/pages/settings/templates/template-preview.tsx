import { useEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { actor, tenant, tenantId } from '#core/session/session-store.ts';
import { buildPrintHtml } from '#documents/layouts/document-layout.tsx';
import { letterheadProfile } from '#documents/letterhead/letterhead-profile.ts';
import { resolveTemplateSettings } from '#documents/templates/template-settings.ts';
import { typeLabel } from './document-types.ts';
import { buildTemplatePreviewDocument } from './sample-document.ts';
import type { TemplateEditor } from './use-template-editor.ts';

const PAUSE_IN_TYPING_MS = 200;

/** The very page that would be printed, so that the preview cannot drift from the paper. */
function previewHtml({ type, entry, settings }: TemplateEditor): string {
  const profile = letterheadProfile(settings, { ...tenant.peek() }, { ...actor.peek() });
  return buildPrintHtml({
    model: buildTemplatePreviewDocument(type, profile),
    context: { tenantId: tenantId(), settings, profile },
    template: resolveTemplateSettings({ ...settings, templateSettings: { perDoc: { [type]: entry } } }, type),
  });
}

export function TemplatePreview(editor: TemplateEditor) {
  const [html, setHtml] = useState('');
  // In a timer even the first time: a page cannot be rendered to text while a component is rendering.
  useEffect(() => {
    const timer = setTimeout(() => setHtml(previewHtml(editor)), html ? PAUSE_IN_TYPING_MS : 0);
    return () => clearTimeout(timer);
  }, [editor.type, editor.form.values]);

  const title = lang(`${typeLabel(editor.type)} preview`, `Onyesho la ${typeLabel(editor.type)}`);
  return (
    <div class="template-preview">
      <iframe title={title} sandbox="allow-same-origin" srcdoc={html} />
    </div>
  );
}
