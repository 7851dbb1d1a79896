/** The two changes of tone that need no AI. Nothing, when the instruction asks for neither. */
export function changeTone(
  text: string,
  instruction: string,
): { tone: 'formal' | 'friendly'; text: string } | undefined {
  if (/formal|professional/iu.test(instruction)) {
    const formal = text
      .replaceAll('We would like to', 'We hereby')
      .replaceAll('We want to', 'We respectfully request to')
      .replaceAll(/please/giu, 'kindly');
    return { tone: 'formal', text: formal };
  }
  if (!/friendly|casual/iu.test(instruction)) return undefined;
  return { tone: 'friendly', text: text.replaceAll('We hereby', 'We would like to').replaceAll('hereunto', 'here') };
}
