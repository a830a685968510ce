import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type CableConnection, CableConstructionInput } from '../../core/contracts/cables.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { CableFormFields } from '../../editing/cables/CableFormFields.tsx';
import { cableFormNumbers, readCableForm, startCableForm } from '../../editing/cables/cableForm.ts';
import { cablePath } from '../../editing/cables/cablePath.ts';
import { cableQuery } from '../../editing/cables/cableQueries.ts';
import { useHasUnsavedInput } from '../../editing/forms/useHasUnsavedInput.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly cable: CableConnection;
}

const draftKey = ({ id }: Pick<CableConnection, 'id'>) => `cable-construction:${id}`;

/** How a cable is built. This can only be set once, since tubes and plans depend on it. */
export function CableConstruction({ cable }: Props) {
  const { t } = useTexts();
  // If a colleague has recorded this first, the form stays open and shows that the user's input was refused.
  const isBegun = useHasUnsavedInput(draftKey(cable));
  return (
    <CollapsibleSection title={t('reziz.configure')}>
      {isBegun || cable.rezizCount === null ? (
        <ConstructionForm cable={cable} />
      ) : (
        <p className="soft">{t('editing.useTechnicalCorrection')}</p>
      )}
    </CollapsibleSection>
  );
}

function ConstructionForm({ cable }: Props) {
  const write = useFibreWrite();
  const form = useVersionedForm({
    values: startCableForm(cable),
    numbers: cableFormNumbers,
    version: cable.version,
    contract: CableConstructionInput,
    keptAs: draftKey(cable),
    write,
    send(input, then) {
      const outcome = searchChange(cableQuery(cable));
      const body = readCableForm(input);
      write.mutate(serverWrite<CableConstructionInput>('PATCH', cablePath(cable), body, outcome), then);
    },
  });
  // Once a colleague has recorded the construction, there is nothing left to enter, so the form closes.
  const reload = cable.rezizCount === null ? form.reload : form.discard;
  return (
    <VersionedForm form={{ ...form, reload }}>
      <CableFormFields form={form} />
    </VersionedForm>
  );
}
