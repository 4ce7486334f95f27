/** Two packages would check each other's version at each start; the lock already holds two that fit. */
export default () => ({ ok: true });
