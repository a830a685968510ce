import { type FormEvent, useState } from 'react';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { jumpToEvs } from './popDraft.ts';

interface Props {
  /** The highest number that an EVS can have. */
  readonly maximum: number;
  /** Whether the requested splice units are still being fetched. */
  readonly isRunning: boolean;
  readonly onJump: (window: NonNullable<ReturnType<typeof jumpToEvs>>) => void;
}

/** Form that shows the splice units from a given number on. */
export function EvsJump({ maximum, isRunning, onJump }: Props) {
  const { t } = useTexts();
  const [typed, setTyped] = useState('');
  const [isInvalid, setIsInvalid] = useState(false);

  function jump(event: FormEvent) {
    event.preventDefault();
    const window = jumpToEvs(typed, maximum);
    setIsInvalid(!window);
    if (window) onJump(window);
  }

  return (
    <form className="evs-jump" noValidate onSubmit={jump}>
      <TextField
        label={t('popCheckbox.jump')}
        inputMode="numeric"
        value={typed}
        aria-invalid={isInvalid}
        onChange={({ target }) => setTyped(target.value)}
      />
      <RunButton type="submit" isRunning={isRunning}>
        {t('popCheckbox.go')}
      </RunButton>
      {isInvalid && <p role="alert">{t('popCheckbox.jumpInvalid', { maximum })}</p>}
    </form>
  );
}
