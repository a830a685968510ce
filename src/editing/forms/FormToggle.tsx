import { ChevronUp, Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from './useGuardedPart.ts';

interface Props {
  /** Of the list that the form adds to, where the page doesn't say it already. */
  readonly title?: string;
  readonly label: string;
  /** For a list that people come to for its rows: on a phone the button is only its sign. */
  readonly isQuiet?: boolean;
  /** The form; it calls `close` once it has saved. */
  readonly children: (close: () => void) => ReactNode;
}

/** The button above a list that opens a form for it. Pressed again, it asks before typed input goes. */
export function FormToggle({ title, label, isQuiet = false, children }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const form = useGuardedPart();

  const close = () => setIsOpen(false);
  return (
    <>
      <div className="heading">
        {title && <h2>{title}</h2>}
        <button
          type="button"
          className={isOpen || isQuiet ? undefined : 'primary'}
          aria-label={label}
          aria-expanded={isOpen}
          onClick={() => (isOpen ? form.askBefore(close) : setIsOpen(true))}
        >
          {isOpen ? <ChevronUp size={20} aria-hidden /> : <Plus size={20} aria-hidden />}
          <span className={isQuiet ? 'v-desktop-only' : undefined}>{label}</span>
        </button>
      </div>
      {isOpen && (
        <section className="panel">
          <DirtyFlagContext value={form.report}>{children(close)}</DirtyFlagContext>
        </section>
      )}
    </>
  );
}
