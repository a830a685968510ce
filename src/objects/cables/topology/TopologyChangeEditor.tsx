import { Replace, Waypoints } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import type { CableConnection } from '../../../core/contracts/cables.ts';
import { TopologyMode } from '../../../core/contracts/technicalChanges.ts';
import { takeLostFocus } from '../../../core/ui/takeLostFocus.ts';
import { DirtyFlagContext } from '../../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from '../../../editing/forms/useGuardedPart.ts';
import { useServerWrite } from '../../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { changeAddress } from '../../project/changes/changeAddress.ts';
import '../../../editing/dialog/dialog.css';
import { TopologyChange } from './TopologyChange.tsx';

interface Props {
  readonly projectId: string;
  readonly cable: CableConnection;
}

/** Buttons that open a form to correct where a cable runs, or to replace the cable. */
export function TopologyChangeEditor({ projectId, cable }: Props) {
  const { t } = useTexts();
  const [opened, setOpened] = useState<{ readonly mode: TopologyMode; readonly count: number }>();
  const [stagedId, setStagedId] = useState<string>();
  const preview = useServerWrite('preview');
  const stage = useServerWrite('correction');
  const input = useGuardedPart();
  const opener = useRef<HTMLButtonElement>(null);
  const isBusy = preview.isPending || stage.isPending;

  // Returns the focus in an effect, since the question about unsaved input has to close first.
  useEffect(() => {
    if (!opened) opener.current?.focus();
  }, [opened]);

  function open(mode: TopologyMode) {
    preview.reset();
    stage.reset();
    setStagedId(undefined);
    setOpened({ mode, count: (opened?.count ?? 0) + 1 });
  }

  return (
    <>
      <div className="edit-buttons">
        {TopologyMode.options.map((mode) => (
          <button
            key={mode}
            type="button"
            aria-expanded={opened?.mode === mode}
            disabled={isBusy}
            onClick={({ currentTarget }) =>
              input.askBefore(() => {
                opener.current = currentTarget;
                open(mode);
              })
            }
          >
            {mode === 'CORRECT' ? <Waypoints size={18} aria-hidden /> : <Replace size={18} aria-hidden />}
            {t(mode === 'CORRECT' ? 'stage322.correctConnection' : 'stage322.replaceCable')}
          </button>
        ))}
      </div>
      {opened && (
        <DirtyFlagContext value={input.report}>
          <TopologyChange
            key={opened.count}
            cable={cable}
            mode={opened.mode}
            preview={preview}
            stage={stage}
            onCancel={() => input.askBefore(() => setOpened(undefined))}
            onDone={() => {
              opener.current = null;
              setOpened(undefined);
            }}
            onStaged={setStagedId}
          />
        </DirtyFlagContext>
      )}
      {stagedId !== undefined && (
        <p role="status" className="done-note">
          <Link ref={takeLostFocus} to={changeAddress(projectId, stagedId)}>
            {t('stage322.openChange')}
          </Link>
        </p>
      )}
    </>
  );
}
