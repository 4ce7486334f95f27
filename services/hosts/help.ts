/*
 * Opens support tickets and updates them in the shared tickets map.
 */
import { json, route } from '../http/service';

export const help = [
  route('POST', '/api/v2/tickets.json', ({ json: body }, { tickets }) => {
    // The first ticket is 7001, the third 7003; ids stay unique as long as no ticket is removed.
    const id = String(7001 + tickets.size);
    tickets.set(id, { ...(body.ticket as object), status: 'new' });
    return json({ ticket: { id: Number(id), status: 'new' } }, { status: 201 });
  }),
  route('PUT', '/api/v2/tickets/:id', ({ params, json: body }, { tickets }) => {
    const { id = '' } = params;
    const ticket = tickets.get(id);
    if (!ticket) return undefined;
    // Fields that the update leaves out keep their values.
    tickets.set(id, { ...ticket, ...(body.ticket as object) });
    return json({ ticket: { id: Number(id), ...tickets.get(id) } });
  }),
];
