/** The one event that both worlds know by name; it is over before any script of the page runs. */
export const handshake = 'norvanta-worlds-meet'
