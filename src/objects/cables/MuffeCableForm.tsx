import { apiPath } from '../../core/api/apiPath.ts';
import { MuffeCableInput } from '../../core/contracts/cables.ts';
import { Created } from '../../core/contracts/created.ts';
import { uuid } from '../../core/contracts/fields.ts';
import type { Muffe } from '../../core/contracts/muffe.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { CableFormFields } from '../../editing/cables/CableFormFields.tsx';
import { cableFormNumbers, readCableForm, startCableForm } from '../../editing/cables/cableForm.ts';
import { SecondCableNote } from '../../editing/cables/SecondCableNote.tsx';
import { useCableCreation } from '../../editing/cables/useCableCreation.ts';
import { RepeatableForm } from '../../editing/forms/RepeatableForm.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { objectRoute } from '../../editing/objectRoute.ts';
import { BundleDuctPicker } from '../../editing/pickers/BundleDuctPicker.tsx';
import { ObjectTypePicker } from '../../editing/pickers/ObjectTypePicker.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { MuffeDuctPicker } from './MuffeDuctPicker.tsx';

interface Props {
  readonly muffe: Pick<Muffe, 'projectId' | 'id' | 'schachtId'>;
}

/** Creates a cable from a closure to a cabinet or to another closure. */
export function MuffeCableForm({ muffe }: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('reziz.newCable')} onDemand>
      <NewCable muffe={muffe} />
    </CollapsibleSection>
  );
}

const targetTypes = ['KVZ', 'MUFFE'] as const;

/** The server accepts cables without ducts, but this form requires both, also when it repeats a failed save. */
const CableInDucts = MuffeCableInput.safeExtend({ sourceDuctId: uuid, targetDuctId: uuid });

function NewCable({ muffe: { projectId, id, schachtId } }: Props) {
  const { t } = useTexts();
  const { write, lay, laid } = useCableCreation<MuffeCableInput>(
    projectId,
    apiPath`/projects/${projectId}/cables`,
  );
  const form = useVersionedForm({
    values: {
      ...startCableForm(laid),
      sourceMuffeId: id,
      targetType: laid?.targetType ?? 'KVZ',
      targetId: laid?.targetId ?? '',
      sourceDuctId: laid?.sourceDuctId ?? null,
      targetDuctId: laid?.targetDuctId ?? null,
    },
    numbers: cableFormNumbers,
    contract: CableInDucts,
    keptAs: `cable-form:${id}`,
    write,
    send: (input, then) => lay(readCableForm(input), then),
    nameOfCreated: ({ cableDesignation }) => cableDesignation,
    pathOfCreated: (answer) =>
      objectRoute(projectId, { kind: 'CableConnection', id: readAnswer(Created, answer).id }),
  });
  const { targetType, targetId, sourceDuctId, targetDuctId } = form.values;
  const targetDuct = {
    projectId,
    value: targetDuctId,
    onChange: (ductId: string | null) => form.change({ targetDuctId: ductId }),
    keptAs: `${form.key}/target`,
  };

  return (
    <RepeatableForm
      form={form}
      write={write}
      canSave={form.isEdited && Boolean(targetId && sourceDuctId && targetDuctId)}
    >
      <CableFormFields form={form} />
      <label>
        {t('reziz.objectType')}
        <select
          value={targetType}
          onChange={({ target }) =>
            form.change({ targetType: target.value, targetId: '', targetDuctId: null })
          }
        >
          {targetTypes.map((type) => (
            <option key={type} value={type}>
              {t(`reziz.object.${type}`)}
            </option>
          ))}
        </select>
      </label>
      <ObjectTypePicker
        projectId={projectId}
        type={targetType === 'KVZ' ? 'KVZ' : 'MUFFE'}
        value={targetId}
        onChange={(objectId) => form.change({ targetId: objectId, targetDuctId: null })}
      />
      <SecondCableNote
        projectId={projectId}
        between={[
          { type: 'MUFFE', id },
          { type: targetType === 'KVZ' ? 'KVZ' : 'MUFFE', id: targetId },
        ]}
      />
      <fieldset className="stack">
        <legend>{t('reziz.sourceEnd')}</legend>
        <BundleDuctPicker
          projectId={projectId}
          node={{ type: 'SCHACHT', id: schachtId }}
          value={sourceDuctId}
          onChange={(ductId) => form.change({ sourceDuctId: ductId })}
          keptAs={`${form.key}/source`}
        />
      </fieldset>
      {targetId && (
        <fieldset className="stack">
          <legend>{t('reziz.targetEnd')}</legend>
          {targetType === 'KVZ' ? (
            <BundleDuctPicker node={{ type: 'KVZ', id: targetId }} {...targetDuct} />
          ) : (
            <MuffeDuctPicker muffeId={targetId} {...targetDuct} />
          )}
        </fieldset>
      )}
    </RepeatableForm>
  );
}
