/*
 * Draws a router link with a decorative arrow in front of its text, a translation key that is
 * `back` unless the caller passes another.
 */
import { ArrowLeft } from 'lucide-react';
import { Link } from 'react-router';
import type { TextKey } from '../translations/translate.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly to: string;
  readonly label?: TextKey;
}

export function BackLink({ to, label = 'back' }: Props) {
  const { t } = useTexts();
  return (
    <Link to={to} className="back-link">
      <ArrowLeft size={20} aria-hidden />
      {t(label)}
    </Link>
  );
}
