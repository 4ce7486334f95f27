import { json, route } from '../http/service';

// Analytics: batches of events and of changes to a person's properties. The control's log holds them.

export const events = [route('POST', '/track/', () => json(1)), route('POST', '/engage/', () => json(1))];
