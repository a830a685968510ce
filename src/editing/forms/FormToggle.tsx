import { ChevronUp, Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from './useGuardedPart.ts';

interface Props {
  /** Title of the list to which the form adds, unless the page shows it already. */
  readonly title?: string;
  readonly label: string;
  /** Whether the button is inconspicuous, for lists that users mostly read. Phones then only show its icon. */
  readonly isQuiet?: boolean;
  /** Renders the form, which calls `close` after it has saved. */
  readonly children: (close: () => void) => ReactNode;
}

/**
 * The button above a list that opens a form for it. A second click closes the form, and asks first if it contains
 * unsaved input.
 */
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
