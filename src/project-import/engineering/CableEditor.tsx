import type { EngineeringCable } from '../../core/contracts/engineeringWorkspace.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useEdits } from '../shared/useEdits.ts';
import { CableFacts, CableNotes } from './cable/CableFacts.tsx';
import { CableProperties } from './cable/CableProperties.tsx';
import { CableRoute } from './cable/CableRoute.tsx';
import { buildCableAction, type CableForm, startImportCableForm } from './cable/cableForm.ts';
import { RouteChange } from './cable/RouteChange.tsx';
import { EditorActions } from './EditorActions.tsx';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';
import { NoteField } from './NoteField.tsx';
import { useEngineeringAction } from './useEngineeringAction.ts';

interface Props extends EditorProps {
  readonly cableId: string;
}

/** Edits the route and the properties of a cable. */
export function CableEditor({ cableId, ...props }: Props) {
  const cable = props.review.workspace.cables.find(({ id }) => id === cableId);
  return cable && <OpenCable {...props} cable={cable} />;
}

function OpenCable({ cable, ...props }: EditorProps & { readonly cable: EngineeringCable }) {
  const { review, groupId = `group:cable:${cable.id}`, onClose } = props;
  const { workspace } = review;
  const { t } = useTexts();
  const { fields, edit, forgetSent } = useEdits(`cable:${cable.id}`, startImportCableForm(cable, workspace));
  const work = useEngineeringAction({
    ...props,
    groupId,
    build: () => buildCableAction(cable, fields, review),
    forgetSent,
  });

  /** For fields that the impact doesn't depend on. The user can still change them while the impact is shown. */
  function editLate(change: Partial<CableForm>) {
    work.dropInvalid();
    edit(change);
  }

  /** For fields that the impact depends on. After a change, the impact has to be checked again. */
  function editChecked(change: Partial<CableForm>) {
    work.drop();
    edit(change);
  }

  return (
    <EditorFrame
      title={`${t('projectImport.engineering.editors.cableTitle')}: ${cable.designation}`}
      notes={<CableNotes cable={cable} />}
      errorText={work.errorText}
      onClose={onClose}
    >
      <CableFacts cable={cable} form={fields} />
      <CableRoute form={fields} workspace={workspace} onEdit={editChecked} />
      <CableProperties cable={cable} form={fields} onEdit={editLate} onEditChecked={editChecked} />
      <NoteField value={fields.note} onChange={(note) => editLate({ note })} />
      <RouteChange cable={cable} form={fields} workspace={workspace} />
      <EditorActions work={work} onCheck={() => void work.check()} onCancel={onClose} />
    </EditorFrame>
  );
}
