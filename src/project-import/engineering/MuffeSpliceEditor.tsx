/*
 * Finds one closure by its id and renders two parts for it, first the free tubes and then the
 * splice rows. Each part has its own guard from `useGuardedPart` and reports unsaved input to it
 * through its own `DirtyFlagContext`. After a save, `keeping` asks the guards listed for that part
 * whether they still hold input, and hands the answer to the outer `onApplied` as its fourth
 * argument.
 */
import type { EngineeringMuffe } from '../../core/contracts/engineeringWorkspace.ts';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { FreeTubes } from './closure/FreeTubes.tsx';
import { SpliceRows } from './closure/SpliceRows.tsx';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';
import './closure/closure.css';

interface Props extends EditorProps {
  readonly muffeId: string;
}

/** Edits the splices of a closure, and the tubes that end there without a splice. */
export function MuffeSpliceEditor({ muffeId, ...editor }: Props) {
  // An id that matches no closure gives `undefined`, so nothing is rendered, not even the frame.
  const muffe = editor.review.workspace.muffes.find(({ id }) => id === muffeId);
  return muffe && <ClosureEditor muffe={muffe} editor={editor} />;
}

function ClosureEditor({
  muffe,
  editor,
}: {
  readonly muffe: EngineeringMuffe;
  readonly editor: EditorProps;
}) {
  const { t } = useTexts();
  // Two separate guards let a save in one part ask about the other part's input. With a shared
  // guard the two could not be told apart.
  const tubesInput = useGuardedPart();
  const rowsInput = useGuardedPart();
  const connected = editor.review.workspace.cables.filter(({ id }) => muffe.connectedCableIds.includes(id));
  // A single row with a status other than `CONFIRMED` turns the banner on. A closure without rows
  // shows none.
  const hasOpenRows = muffe.spliceRows.some(({ reviewStatus }) => reviewStatus !== 'CONFIRMED');
  const part = { muffe, connected };
  /** After a save, the editor stays open if one of these parts contains unsaved input. */
  const keeping = (...parts: (typeof rowsInput)[]): EditorProps => ({
    ...editor,
    // The callback takes three arguments, so a fourth one passed by the part is ignored. The
    // guards are asked when the save is applied, not at render time.
    onApplied: (session, review, impact) =>
      editor.onApplied(
        session,
        review,
        impact,
        parts.some(({ holdsInput }) => holdsInput()),
      ),
  });
  return (
    <EditorFrame
      title={`${t('projectImport.engineering.editors.muffeTitle')}: ${muffe.label}`}
      onClose={editor.onClose}
      notes={
        <>
          {muffe.schachtAddress && <p className="soft">{muffe.schachtAddress}</p>}
          {hasOpenRows && (
            <p role="status" className="work-warning">
              {t('projectImport.engineering.editors.muffeConfirmBanner')}
            </p>
          )}
        </>
      }
    >
      <DirtyFlagContext value={tubesInput.report}>
        <FreeTubes {...part} editor={keeping(rowsInput)} askBefore={tubesInput.askBefore} />
      </DirtyFlagContext>
      <DirtyFlagContext value={rowsInput.report}>
        <SpliceRows {...part} editor={keeping(rowsInput, tubesInput)} />
      </DirtyFlagContext>
    </EditorFrame>
  );
}
