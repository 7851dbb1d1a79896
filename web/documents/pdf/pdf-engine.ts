/** The libraries did not arrive, as opposed to a capture that went wrong. */
export class PdfEngineError extends Error {}

export type PdfEngine = Awaited<ReturnType<typeof loadPdfEngine>>;

export async function loadPdfEngine() {
  try {
    const [{ toCanvas }, { jsPDF }] = await Promise.all([import('html-to-image'), import('jspdf')]);
    return { toCanvas, jsPDF };
  } catch (cause) {
    throw new PdfEngineError('The PDF engine did not load.', { cause });
  }
}
