/** Words by which the name of an account or a category tells pay. */
export const PAY_WORDS = ['salary', 'salaries', 'wages'];

const NAMES_PAY = new RegExp(String.raw`\b(?:${PAY_WORDS.join('|')})\b`, 'i');

export const namesPay = (text: string): boolean => NAMES_PAY.test(text);
