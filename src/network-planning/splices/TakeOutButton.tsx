import { Trash2 } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  /** Of the saved splice. */
  readonly name: string;
  readonly onClick: () => void;
}

/** The way to take a saved splice out of the draft, beside it. */
export function TakeOutButton({ name, onClick }: Props) {
  const { t } = useTexts();
  return (
    <button
      type="button"
      className="icon"
      title={t('planningFlow.takeOut')}
      aria-label={`${name}: ${t('planningFlow.takeOut')}`}
      onClick={onClick}
    >
      <Trash2 size={20} aria-hidden />
    </button>
  );
}
