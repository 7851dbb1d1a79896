import './typing-dots.css';

/** Three moving dots before the words that say who is writing. */
export function TypingDots({ children }: { children: string }) {
  return (
    <span class="typing-dots">
      <i />
      <i />
      <i />
      {children}
    </span>
  );
}
