import { useContext, useState } from 'react';
import { flushSync } from 'react-dom';
import type { MuffeCableWork } from '../../../core/contracts/muffe.ts';
import { type LeaveGuard, LeaveGuardContext } from '../../../editing/forms/LeaveGuardContext.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { ConnectionRemoval } from './ConnectionRemoval.tsx';
import { DirectionDataForm } from './DirectionDataForm.tsx';
import { LineRenameForm } from './LineRenameForm.tsx';

interface Props {
  readonly work: MuffeCableWork;
  /** The page of the list that contains the direction. */
  readonly page: number;
  readonly askBefore: LeaveGuard['askBefore'];
}

/** The administrators' actions for a direction: edit its data, rename its line, or remove the connection. */
export function DirectionOffice({ work, page, askBefore }: Props) {
  const { t } = useTexts();
  const [form, setForm] = useState<'data' | 'line'>();
  const close = () => setForm(undefined);
  const { unsavedChanges } = useContext(LeaveGuardContext);

  const toggle = (which: 'data' | 'line', label: string) => (
    <button
      type="button"
      aria-expanded={form === which}
      onClick={() => askBefore(() => setForm(form === which ? undefined : which))}
    >
      {label}
    </button>
  );
  return (
    <div className="office stack">
      <div className="actions">
        {!work.physicalCable && toggle('data', t('network.editDirection'))}
        {toggle('line', t('network.renameLine'))}
        <ConnectionRemoval
          work={work}
          // While a form contains unsaved input, its direction stays in the list.
          onRemoved={() => unsavedChanges.forgetWith(() => flushSync(close))}
        />
      </div>
      {form === 'data' && <DirectionDataForm work={work} page={page} onDone={close} />}
      {form === 'line' && <LineRenameForm work={work} onDone={close} />}
    </div>
  );
}
