/*
 * Shows a verdict as text with a matching icon, which is hidden from screen readers because the
 * text says it all.
 */
import { CircleCheck, CircleX } from 'lucide-react';

interface Props {
  readonly isGood: boolean;
  readonly text: string;
}

export function StatusLine({ isGood, text }: Props) {
  const Icon = isGood ? CircleCheck : CircleX;
  return (
    <p role="status" className={`import-status ${isGood ? 'good' : 'blocked'}`}>
      <Icon size={20} aria-hidden /> <span>{text}</span>
    </p>
  );
}
