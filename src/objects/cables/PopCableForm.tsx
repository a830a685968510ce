import type { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { FIBERS_PER_TUBE, PopCableInput } from '../../core/contracts/cables.ts';
import { Created } from '../../core/contracts/created.ts';
import type { Pop } from '../../core/contracts/pops.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { type CableFieldsBut, fibreCountLimits } from '../../editing/cables/cableForm.ts';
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
  readonly pop: Pick<Pop, 'projectId' | 'id'>;
}

/** Creates a cable between a POP and a closure. */
export function PopCableForm({ pop }: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('pop.newCable')} onDemand>
      <NewCable pop={pop} />
    </CollapsibleSection>
  );
}

function NewCable({ pop: { projectId, id } }: Props) {
  const { t } = useTexts();
  const { write, lay, laid } = useCableCreation<z.input<typeof PopCableInput>>(
    projectId,
    apiPath`/projects/${projectId}/pops/${id}/cables`,
  );
  const form = useVersionedForm({
    values: {
      muffeId: laid?.muffeId ?? '',
      cableDesignation: laid?.cableDesignation ?? '',
      rezizCount: laid?.rezizCount ?? 288,
      fibersPerTube: FIBERS_PER_TUBE,
      origin: 'UNKNOWN',
      cableNote: null,
      muffeDuctId: laid?.muffeDuctId ?? null,
      popDuctId: laid?.popDuctId ?? null,
    } satisfies CableFieldsBut<'cableColor'>,
    numbers: { rezizCount: fibreCountLimits },
    contract: PopCableInput,
    keptAs: `cable-form:${id}`,
    write,
    send: ({ origin, cableColor, cableNote, ...asked }, then) =>
      lay({ ...asked, cableDesignation: asked.cableDesignation || null }, then),
    nameOfCreated: ({ cableDesignation }) => cableDesignation,
    pathOfCreated: (answer) =>
      objectRoute(projectId, { kind: 'CableConnection', id: readAnswer(Created, answer).id }),
  });
  const { muffeId, muffeDuctId, popDuctId } = form.values;
  // Both ducts may stay unknown, but a chosen bundle would be lost without its duct.
  const isDuctMissing = muffeDuctId === '' || popDuctId === '';

  return (
    <RepeatableForm
      form={form}
      write={write}
      canSave={form.isEdited && muffeId !== '' && !isDuctMissing}
      disabledReason={isDuctMissing ? t('reziz.ductFirst') : undefined}
    >
      <ObjectTypePicker
        projectId={projectId}
        type="MUFFE"
        value={muffeId}
        onChange={(chosen) => form.change({ muffeId: chosen, muffeDuctId: null })}
      />
      <SecondCableNote
        projectId={projectId}
        between={[
          { type: 'POP', id },
          { type: 'MUFFE', id: muffeId },
        ]}
      />
      <TextField label={t('reziz.designation')} {...form.text('cableDesignation')} maxLength={200} />
      <DecimalField
        label={t('reziz.rezizCount')}
        {...form.number('rezizCount')}
        hint={t('pop.twelveRezizHint')}
        required
      />
      {muffeId && (
        <fieldset className="stack">
          <legend>{t('reziz.object.MUFFE')}</legend>
          <MuffeDuctPicker
            projectId={projectId}
            muffeId={muffeId}
            value={muffeDuctId}
            onChange={(ductId) => form.change({ muffeDuctId: ductId })}
            keptAs={`${form.key}/muffe`}
            isOptional
          />
        </fieldset>
      )}
      <fieldset className="stack">
        <legend>{t('reziz.object.POP')}</legend>
        <BundleDuctPicker
          projectId={projectId}
          node={{ type: 'POP', id }}
          value={popDuctId}
          onChange={(ductId) => form.change({ popDuctId: ductId })}
          keptAs={`${form.key}/pop`}
          isOptional
        />
      </fieldset>
      <p className="soft">{t('pop.unknownDuctHint')}</p>
    </RepeatableForm>
  );
}
