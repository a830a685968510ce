import { Trash2 } from 'lucide-react';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  /** Of the saved splice. */
  readonly name: string;
  readonly onClick: () => void;
}

/** The way to take a saved splice out of the draft, beside it. */
export function TakeOutButton({ name, onClick }: Props) {
  const { t } = useTexts();
  return <IconButton icon={Trash2} label={`${name}: ${t('planningFlow.takeOut')}`} onPress={onClick} />;
}
