import type { ImportEndpointType } from '../../../core/contracts/engineeringActions.ts';
import type { EngineeringWorkspace } from '../../../core/contracts/engineeringWorkspace.ts';
import { TextField } from '../../../core/ui/TextField.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import {
  type CableForm,
  chooseType,
  endTypes,
  findEndpoint,
  labelPlace,
  listEndpoints,
  type RouteSide,
} from './cableForm.ts';

interface Props {
  readonly form: CableForm;
  readonly workspace: EngineeringWorkspace;
  readonly onEdit: (change: Partial<CableForm>) => void;
}

const typeNames: Readonly<Record<ImportEndpointType, string>> = {
  PoP: 'PoP / MFG',
  Muffe: 'Muffe',
  KVz: 'KVz',
};

/** Fields for both ends of the cable. The object at one of them can be created here. */
export function CableRoute(props: Props) {
  return (
    <div className="import-route">
      <CableEnd {...props} side="FROM" />
      <span aria-hidden>→</span>
      <CableEnd {...props} side="TO" />
    </div>
  );
}

function CableEnd({ form, workspace, onEdit, side }: Props & { readonly side: RouteSide }) {
  const { t } = useTexts();
  const isFrom = side === 'FROM';
  const type = isFrom ? form.fromType : form.toType;
  const isNew = form.newSide === side;
  const types: readonly ImportEndpointType[] = isFrom ? ['PoP', 'Muffe', 'KVz'] : endTypes[form.fromType];
  const choose = (id: string) => onEdit(isFrom ? { fromId: id } : { toId: id });
  return (
    <fieldset className="stack">
      <legend>{t(`projectImport.engineering.fields.${isFrom ? 'pointA' : 'pointB'}`)}</legend>
      <label>
        {t('projectImport.engineering.fields.objectType')}
        <select
          value={type}
          onChange={({ target }) => {
            const chosen = types.find((known) => known === target.value);
            if (chosen) onEdit(chooseType(form, side, chosen, workspace));
          }}
        >
          {/* A type from the source that isn't allowed here is shown until the user chooses another one. */}
          {!types.includes(type) && (
            <option value={type} disabled>
              {typeNames[type]}
            </option>
          )}
          {types.map((known) => (
            <option key={known} value={known}>
              {typeNames[known]}
            </option>
          ))}
        </select>
      </label>
      {isNew ? (
        <NewEndpoint form={form} workspace={workspace} onEdit={onEdit} type={type} />
      ) : (
        <label>
          {t('projectImport.engineering.fields.object')}
          <select
            value={findEndpoint(form, side, workspace)?.id ?? ''}
            onChange={({ target }) => choose(target.value)}
          >
            <option value="">— {t('projectImport.engineering.fields.selectObject')} —</option>
            {listEndpoints(type, workspace).map(({ id, label }) => (
              <option key={id} value={id}>
                {label}
              </option>
            ))}
          </select>
        </label>
      )}
      <button
        type="button"
        onClick={() =>
          // Records the preselected manhole as the user's choice. Otherwise it could change with the list.
          onEdit(isNew ? { newSide: 'NONE' } : { newSide: side, newSchachtId: form.newSchachtId })
        }
      >
        {isNew
          ? t('projectImport.engineering.actions.useExistingObject')
          : t('projectImport.engineering.actions.addNewEndpoint', { type })}
      </button>
    </fieldset>
  );
}

interface NewProps extends Props {
  readonly type: ImportEndpointType;
}

function NewEndpoint({ form, workspace, onEdit, type }: NewProps) {
  const { t } = useTexts();
  const side = form.newSide === 'FROM' ? 'A' : 'B';
  return (
    <fieldset className="stack import-new-endpoint">
      <legend>{t('projectImport.engineering.editors.newEndpointHeading', { side, type })}</legend>
      <TextField
        label={`${t('projectImport.engineering.fields.number')} *`}
        required
        maxLength={1000}
        value={form.newNumber}
        onChange={({ target }) => onEdit({ newNumber: target.value })}
      />
      <TextField
        label={t('projectImport.engineering.fields.address')}
        maxLength={1000}
        value={form.newAddress}
        onChange={({ target }) => onEdit({ newAddress: target.value })}
      />
      {type === 'Muffe' && (
        <label>
          Schacht *
          <select value={form.newSchachtId} onChange={({ target }) => onEdit({ newSchachtId: target.value })}>
            {workspace.schachts.map(({ id, number, address }) => (
              <option key={id} value={id}>
                {labelPlace(number, address)}
              </option>
            ))}
          </select>
        </label>
      )}
    </fieldset>
  );
}
